/** Whether an image was uploaded: its card then holds the file's path in the cloud. */
export function isStoragePath(value: unknown): boolean {
  return typeof value === 'string' && /^(?!data:|blob:|https?:\/\/)[^/]*\//i.test(value.trim());
}

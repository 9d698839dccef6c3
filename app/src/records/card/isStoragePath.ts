/** Whether the source of an image is a path in cloud storage, which means that it was uploaded. */
export function isStoragePath(value: unknown): boolean {
  return typeof value === 'string' && /^(?!data:|blob:|https?:\/\/)[^/]*\//i.test(value.trim());
}

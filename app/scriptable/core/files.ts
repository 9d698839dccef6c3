/*
 * Keeps files by name in the phone's local documents folder. Values are written as JSON but read
 * back as plain text, so the caller parses them. A missing file reads as null, and removing it
 * does nothing.
 */
import type { Phone } from '../phone';

declare const FileManager: Phone['FileManager'];

const files = FileManager.local();
const findPath = (name: string) => files.joinPath(files.documentsDirectory(), name);

export const fileExists = (name: string) => files.fileExists(findPath(name));

export function readFile(name: string): string | null {
  return fileExists(name) ? files.readString(findPath(name)) : null;
}

export function writeFile(name: string, value: unknown) {
  files.writeString(findPath(name), JSON.stringify(value));
}

export function removeFile(name: string) {
  if (fileExists(name)) files.remove(findPath(name));
}

import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** Answers the fallback if the file is missing or holds no JSON. */
export function safeReadJson(filePath: string, fallback: unknown): unknown {
  try {
    return JSON.parse(readFileSync(filePath, 'utf8'));
  } catch {
    return fallback;
  }
}

/** Answers whether the file could be written. If not, it keeps its old content. */
export function safeWriteJson(filePath: string, value: unknown, access?: FileAccess): boolean {
  try {
    replaceFile(filePath, JSON.stringify(value, null, 2), access);
    return true;
  } catch (error) {
    console.error('[Widget] Failed to write JSON:', error);
    return false;
  }
}

type FileAccess = { ownerOnly?: boolean };

/**
 * Writes a temporary file and lets it replace the old one, so that no half file remains if the disk
 * is full or the process ends.
 */
export function replaceFile(
  filePath: string,
  content: string | Uint8Array,
  { ownerOnly = false }: FileAccess = {},
) {
  const temporary = getTemporaryPath(filePath);
  mkdirSync(dirname(filePath), { recursive: true });
  // An interrupted write may have left a temporary file that others can read.
  rmSync(temporary, { force: true });
  try {
    writeFileSync(temporary, content, { mode: ownerOnly ? 0o600 : 0o666 });
    renameSync(temporary, filePath);
  } catch (error) {
    rmSync(temporary, { force: true });
    throw error;
  }
}

export const getTemporaryPath = (filePath: string) => `${filePath}.tmp`;

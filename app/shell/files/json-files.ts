import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** The fallback stands in for a missing file and for one that is no JSON. */
export function safeReadJson(filePath: string, fallback: unknown): unknown {
  try {
    return JSON.parse(readFileSync(filePath, 'utf8'));
  } catch {
    return fallback;
  }
}

/** Answers whether it could be written. If not, the file is as it was. */
export function safeWriteJson(filePath: string, value: unknown, access?: FileAccess): boolean {
  try {
    replaceFile(filePath, JSON.stringify(value, null, 2), access);
    return true;
  } catch (error) {
    console.error('[Widget] Failed to write JSON:', error);
    return false;
  }
}

export type FileAccess = { ownerOnly?: boolean };

/** Nobody ever finds half a file, also when the disk is full or the process ends meanwhile. */
export function replaceFile(
  filePath: string,
  content: string | Uint8Array,
  { ownerOnly = false }: FileAccess = {},
) {
  const temporary = getTemporaryPath(filePath);
  mkdirSync(dirname(filePath), { recursive: true });
  // One that an interrupted write left may be open to others.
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

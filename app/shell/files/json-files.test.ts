/*
 * Checks on a real disk how JSON files are replaced, and how the secure store and the list of MCP
 * servers behave on top of that. Folder listings show that no temporary file is left behind, and
 * permission bits show who may read the result. The checks of those bits need a system with POSIX
 * file modes.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { readMcpServersConfig, writeMcpServersConfig } from '../mcp/mcp-servers-config';
import { safeReadJson, safeWriteJson } from './json-files';
import { createSecureJsonStore } from './secure-json-store';

function openFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-files-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}
/**
 * The mask drops the file type and keeps the permission bits, as octal text such as 600.
 */
const getAccess = (file: string) => (statSync(file).mode & 0o777).toString(8);

test('a file is replaced as a whole or not at all', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const folder = openFolder();
  // The folder named new doesn't exist yet, so the first write must create it.
  const file = join(folder, 'new', 'state.json');
  expect(safeWriteJson(file, { a: [1] })).toBe(true);
  expect(readFileSync(file, 'utf8')).toBe('{\n  "a": [\n    1\n  ]\n}');

  // JSON.stringify throws on a BigInt before the disk is touched, so the old content remains.
  expect(safeWriteJson(file, { a: 1n })).toBe(false);
  expect(error).toHaveBeenCalledWith('[Widget] Failed to write JSON:', expect.any(TypeError));
  expect(safeReadJson(file, null)).toEqual({ a: [1] });
  // A file can't take the place of a folder, so the write fails at its last step.
  expect(safeWriteJson(join(folder, 'new'), {})).toBe(false);
  // A leftover new.tmp would show up in this list.
  expect(readdirSync(folder)).toEqual(['new']);
});

test('a file for its owner alone is never readable for others, whatever was there before', () => {
  const file = join(openFolder(), 'secret.json');
  // An earlier version left both files readable for everybody.
  writeFileSync(file, '{}', { mode: 0o644 });
  // The mode given to a write counts only when the file is created. If this leftover were reused,
  // it would keep 644 and carry it over to secret.json by the rename.
  writeFileSync(`${file}.tmp`, '{', { mode: 0o644 });
  safeWriteJson(file, {}, { ownerOnly: true });
  expect(getAccess(file)).toBe('600');
});

test('secrets are written only if the system can encrypt them', () => {
  const folder = openFolder();
  const file = join(folder, 'receipts.enc');
  // The store must refuse this backend even though isAvailable answers true.
  let backend = 'basic_text';
  const store = createSecureJsonStore(file, {
    isAvailable: () => true,
    getBackend: () => backend,
    // Reversing the bytes stands in for encryption, so the stored text is easy to predict.
    encrypt: (text) => Buffer.from(text).reverse(),
    decrypt: (bytes) => Buffer.from(bytes).reverse().toString(),
  });
  expect(store.load()).toEqual({});
  expect(() => store.save({ a: 1 })).toThrow('secure_storage_unavailable');
  expect(readdirSync(folder)).toEqual([]);

  backend = 'keyring';
  store.save({ a: 1 });
  expect(readFileSync(file, 'utf8')).toBe('}1:"a"{');
  expect(getAccess(file)).toBe('600');
  expect(store.load()).toEqual({ a: 1 });
  backend = 'basic_text';
  expect(() => store.load()).toThrow('secure_storage_unavailable');

  // Clearing works while the backend is refused, and a second time when the file is already gone.
  store.clear();
  store.clear();
  expect(readdirSync(folder)).toEqual([]);
});

test('the list of MCP servers is stored unchanged, and only its owner can read it', () => {
  const file = join(openFolder(), 'mcp-servers.json');
  // A list is not the expected shape and reads as no servers. The file is also created without a
  // restricted mode, so the 600 below must come from the write.
  writeFileSync(file, '[]');
  expect(readMcpServersConfig(file)).toEqual({ mcpServers: {} });
  const config = { mcpServers: { a: { env: { KEY: 'b' } } }, more: 1 };
  writeMcpServersConfig(file, config);
  expect(readMcpServersConfig(file)).toEqual(config);
  expect(getAccess(file)).toBe('600');
});

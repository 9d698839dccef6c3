/*
 * Tries the checks on signed update documents at their edges. Each row changes one part of a valid
 * catalog or manifest, so a refusal can only come from that change. The build in `CONFIG` is at
 * revision 2 and the catalog offers 3.
 */
import { expect, test } from 'vitest';
import { openSigned, validateCatalog, validateManifest } from './delta-protocol';

const HASH = 'a1'.repeat(32);
const CONFIG = {
  schema: 1,
  version: '1.9.4',
  revision: 2,
  publicKey: '',
  baseURL: 'https://updates.example/',
  catalog: 'stable.json',
} as const;
/**
 * The size is exactly the largest that a descriptor may announce, so one byte more must fail.
 */
const PATCH = { from: 2, url: 'patch.json', size: 2 ** 20, sha256: HASH };
const CATALOG = { schema: 1, version: '1.9.4', revision: 3, patches: [PATCH] };

test.each<[string, object, string | null]>([
  ['32 patches', { patches: Array(32).fill(PATCH) }, null],
  ['33 patches', { patches: Array(33).fill(PATCH) }, 'Unsupported update catalog'],
  ['no whole revision', { revision: 2.5 }, 'Unsupported update catalog'],
  ['a patch from nowhere', { patches: [{ ...PATCH, from: 0 }] }, 'Invalid patch descriptor'],
  ['a large patch', { patches: [{ ...PATCH, size: 2 ** 20 + 1 }] }, 'Invalid patch descriptor'],
  [
    'a hash in capitals',
    { patches: [PATCH, { ...PATCH, sha256: HASH.toUpperCase() }] },
    'Invalid patch descriptor',
  ],
])('a catalog with %s', (_what, change, message) => {
  const validate = () => validateCatalog({ ...CATALOG, ...change }, CONFIG);
  if (message) expect(validate).toThrow(message);
  else expect(validate()).toEqual({ ...CATALOG, ...change });
});

/**
 * The lists of files are left out because `validateManifest` doesn't look at them.
 */
const MANIFEST = {
  schema: 1,
  bundleID: 'app.tavrin.desktop',
  version: '1.9.4',
  fromRevision: 2,
  revision: 3,
  compressed: { url: 'patch.gz', size: 20, sha256: HASH },
  payloadSize: 0,
  payloadSHA256: HASH,
};

// A payload may be empty when the update only rearranges old blocks, but its compressed form must
// still be described.
test.each<[string, object, boolean]>([
  ['without anything new', {}, true],
  ['from another revision', { fromRevision: 1 }, false],
  ['to another revision', { revision: 4 }, false],
  ['of another application', { bundleID: 'app.tavrin.other' }, false],
  ['without a payload', { compressed: null }, false],
  ['with a payload that is too large', { payloadSize: 2 ** 28 + 1 }, false],
])('a manifest %s', (_what, change, isValid) => {
  // The 3 is the revision that the manifest must lead to. Revision 4 is newer than the build's 2
  // as well, yet it is refused because it doesn't match.
  const validate = () => validateManifest({ ...MANIFEST, ...change }, CONFIG, 3);
  if (isValid) expect(validate()).toEqual(MANIFEST);
  else expect(validate).toThrow('Unsupported delta; full download is disabled');
});

test('a document that is too long is refused before it is read', () => {
  // These bytes aren't JSON either, so this message shows that the length was checked before any
  // parsing.
  expect(() => openSigned(new Uint8Array(2 ** 20 + 1), '')).toThrow('Update manifest too large');
});

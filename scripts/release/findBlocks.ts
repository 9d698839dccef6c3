/** A part of the new file: copied from the old file, or new. */
export type Block = { source: 'old' | 'new'; offset: number; length: number };

/** Each copied part needs an entry in the manifest, which is not worth it for shorter ones. */
const BLOCK_SIZE = 256;
const BASE = 0x01000193;
/** The factor of a block's first byte in its hash. */
const FIRST_WEIGHT = Array.from({ length: BLOCK_SIZE - 1 }).reduce<number>(
  (weight) => Math.imul(weight, BASE),
  1,
);

/** Finds the parts of the old file in the new one, wherever they have moved to. */
export function findBlocks(old: Uint8Array, next: Uint8Array): Block[] {
  const places = new Map<number, number>();
  for (let at = 0; at + BLOCK_SIZE <= old.length; at += BLOCK_SIZE) {
    const hash = hashBlock(old, at);
    if (!places.has(hash)) places.set(hash, at);
  }

  const blocks: Block[] = [];
  const add = (source: Block['source'], offset: number, length: number) => {
    if (length) blocks.push({ source, offset, length });
  };
  /** Everything before this position is in a block already. */
  let done = 0;
  let at = 0;
  let hash = hashBlock(next, 0);
  while (at + BLOCK_SIZE <= next.length) {
    const place = places.get(hash);
    const length = place === undefined ? 0 : measureMatch(old, place, next, at);
    if (place === undefined || length < BLOCK_SIZE) {
      const first = Math.imul(next[at] ?? 0, FIRST_WEIGHT);
      hash = (Math.imul(hash - first, BASE) + (next[at + BLOCK_SIZE] ?? 0)) | 0;
      at++;
      continue;
    }
    let before = 0;
    while (
      at - before > done &&
      place > before &&
      old[place - before - 1] === next[at - before - 1]
    ) {
      before++;
    }
    add('new', done, at - before - done);
    add('old', place - before, before + length);
    at += length;
    done = at;
    hash = hashBlock(next, at);
  }
  add('new', done, next.length - done);
  return blocks;
}

function hashBlock(bytes: Uint8Array, start: number): number {
  let hash = 0;
  for (let at = start; at < start + BLOCK_SIZE; at++) {
    hash = (Math.imul(hash, BASE) + (bytes[at] ?? 0)) | 0;
  }
  return hash;
}

function measureMatch(old: Uint8Array, place: number, next: Uint8Array, at: number): number {
  const most = Math.min(old.length - place, next.length - at);
  let length = 0;
  while (length < most && old[place + length] === next[at + length]) length++;
  return length;
}

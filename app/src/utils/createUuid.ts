export function createUuid(): string {
  // Pages without encryption have only a part of these functions.
  const source: Partial<Crypto> | undefined = globalThis.crypto;
  if (source?.randomUUID) return source.randomUUID();
  if (!source?.getRandomValues) {
    return [Date.now().toString(36), randomDigits(), randomDigits()].join('-');
  }
  const hex = Array.from(source.getRandomValues(new Uint8Array(16)), (byte, place) => {
    // These bits mark the version and variant of a random UUID.
    const marked = { 6: (byte & 0x0f) | 0x40, 8: (byte & 0x3f) | 0x80 }[place] ?? byte;
    return marked.toString(16).padStart(2, '0');
  }).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

function randomDigits(): string {
  return Math.random().toString(36).slice(2);
}

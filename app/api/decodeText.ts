/** Reads a page in the character set that it really has. What its server and its own tags name may be wrong. */
export function decodeText(body: Uint8Array, type = '', findCharset: FindCharset = () => null) {
  const text = new TextDecoder().decode(body);
  const strange = text.match(/[^\0-\x7f]/g)?.length ?? 0;
  const broken = text.match(/\uFFFD/g)?.length ?? 0;
  // Text of another kind hardly ever looks like this one, and a page may well have a damaged letter.
  if (broken * 10 <= strange) return text;
  const named = [readMark(body), type.match(/charset=["']?([\w-]+)/i)?.[1], findCharset(text)];
  for (const name of [...named, 'gb18030']) {
    if (name && !/^utf-?8$/i.test(name) && isCharset(name))
      return new TextDecoder(name).decode(body);
  }
  return text;
}

/** Is handed a text in which only plain letters can be trusted. */
type FindCharset = (text: string) => string | null | undefined;

function readMark([first, second]: Uint8Array): string | null {
  if (first === 0xff && second === 0xfe) return 'utf-16le';
  return first === 0xfe && second === 0xff ? 'utf-16be' : null;
}

function isCharset(name: string): boolean {
  try {
    return Boolean(new TextDecoder(name));
  } catch {
    return false;
  }
}

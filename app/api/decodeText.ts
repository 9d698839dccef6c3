/** Reads a page in the character set that it really has. What its server and its own tags name may be wrong. */
export function decodeText(body: Uint8Array, type = '', findCharset: FindCharset = () => null) {
  const text = new TextDecoder().decode(body);
  const strange = text.match(/[^\0-\x7f]/g)?.length ?? 0;
  const broken = text.match(/\uFFFD/g)?.length ?? 0;
  // This one writes its letters with plain ones, after a mark.
  if (!strange && text.includes('\x1b$')) return decode(body, 'iso-2022-jp');
  // Text of another kind hardly ever looks like this one, and a page may well have a damaged letter.
  if (broken * 10 <= strange) return text;
  const named = [readMark(body), type.match(/charset=["']?([\w-]+)/i)?.[1], findCharset(text)];
  const isOther = (name?: string | null) => name && !/^utf-?8$/i.test(name) && isCharset(name);
  return decode(body, named.find(isOther) ?? guessCharset(body));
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

function guessCharset(body: Uint8Array): string {
  const isJapanese = (name: string) => {
    const text = decode(body, name);
    const kana = text.match(/[ぁ-ん]/g)?.length ?? 0;
    return kana * 5 > (text.match(/[^\0-\x7f]/g)?.length ?? 0);
  };
  const japanese = ['shift_jis', 'euc-jp'].find(isJapanese);
  if (japanese) return japanese;
  // Letters with accents stand alone among plain ones, while each Chinese one takes two places.
  const runs = decode(body, 'latin1').match(/[^\0-\x7f]+/g) ?? [];
  const alone = runs.filter((run) => run.length === 1);
  return alone.length * 2 > runs.length ? 'latin1' : 'gb18030';
}

function decode(body: Uint8Array, charset: string): string {
  const decoder = new TextDecoder(charset);
  const text = decoder.decode(body);
  // Older versions of Node.js leave out the marks that Windows has there.
  return decoder.encoding === 'windows-1252'
    ? text.replace(/[\x80-\x9f]/g, (mark) => WINDOWS_MARKS[mark.charCodeAt(0) - 0x80] ?? mark)
    : text;
}

const WINDOWS_MARKS = [...'€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ'];

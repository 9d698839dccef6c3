/** Decodes a page by the character set that it really has. Its server or tags may name another. */
export function decodeText(body: Uint8Array, type = '', findCharset: FindCharset = () => null) {
  const text = new TextDecoder().decode(body);
  const strange = text.match(/[^\0-\x7f]/g)?.length ?? 0;
  const broken = text.match(/\uFFFD/g)?.length ?? 0;
  // ISO-2022-JP writes Japanese in plain ASCII bytes after an escape sequence.
  if (!strange && text.includes('\x1b$')) return decode(body, 'iso-2022-jp');
  // Other character sets hardly ever look like UTF-8, and a page in UTF-8 may have damaged letters.
  if (broken * 10 <= strange) return text;
  const named = [readMark(body), type.match(/charset=["']?([\w-]+)/i)?.[1], findCharset(text)];
  const isOther = (name?: string | null) => name && !/^utf-?8$/i.test(name) && isCharset(name);
  return decode(body, named.find(isOther) ?? guessCharset(body));
}

/** Finds the character set that the page's own tags name. `text` is right only in ASCII. */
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
  // Accented letters mostly stand alone among ASCII letters. A Chinese character always takes two bytes.
  const runs = decode(body, 'latin1').match(/[^\0-\x7f]+/g) ?? [];
  const alone = runs.filter((run) => run.length === 1);
  return alone.length * 2 > runs.length ? 'latin1' : 'gb18030';
}

function decode(body: Uint8Array, charset: string): string {
  const decoder = new TextDecoder(charset);
  const text = decoder.decode(body);
  // Older versions of Node.js read these bytes of windows-1252 as control characters.
  return decoder.encoding === 'windows-1252'
    ? text.replace(/[\x80-\x9f]/g, (mark) => WINDOWS_MARKS[mark.charCodeAt(0) - 0x80] ?? mark)
    : text;
}

const WINDOWS_MARKS = [...'€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ'];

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
  const charset = named.find(isOther) ?? guessCharset(body);
  if (charset) return decode(body, charset);
  // No title is better than a wrong one, so tags and texts with unknown letters are left out.
  const parts = text.split(/(?<=>)|(?=<)/);
  return parts.filter((part) => !part.includes('\uFFFD')).join('');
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

/** Undefined if no language is likely. */
function guessCharset(body: Uint8Array): string | undefined {
  const text = decode(body, 'latin1');
  const runs = count(text, /[^\0-\x7f]+/g);
  const alone = count(text, /(?<![^\0-\x7f])[^\0-\x7f](?![^\0-\x7f])/g);
  // Only accented letters mostly stand alone among ASCII letters.
  if (alone * 3 >= runs * 2) return count(text, NOT_WESTERN) * 20 > runs ? undefined : 'latin1';
  return LANGUAGES.find(([charset, letters, share]) => {
    const text = decode(body, charset);
    return count(text, letters) > share * count(text, /[^\0-\x7f]/g);
  })?.[0];
}

const count = (text: string, letters: RegExp) => text.match(letters)?.length ?? 0;

const KANA = /[ぁ-ん]/g;
const RUSSIAN = /[оеаинтсрвл]/g;
const CHINESE =
  /[的一是不了在有人我他这這中大来來上个個国國和地到以说說时時要就出会會可也你对對生能子年天日新]/g;

/** Character sets, frequent letters, and which share of a text these have at least. */
const LANGUAGES: [charset: string, letters: RegExp, share: number][] = [
  ['shift_jis', KANA, 0.2],
  ['euc-jp', KANA, 0.2],
  ['windows-1251', RUSSIAN, 0.5],
  ['koi8-r', RUSSIAN, 0.5],
  ['gb18030', CHINESE, 0.03],
  ['big5', CHINESE, 0.03],
  ['euc-kr', /[이다는의에을가하고은로한지도]/g, 0.1],
];

/** What letters of Polish, Czech or Turkish look like if they are read as Western European ones. */
const NOT_WESTERN = /[a-z](?:[±³¶¹º¼¾¿ìþ](?=[a-z])|ý(?![a-z]))/g;

function decode(body: Uint8Array, charset: string): string {
  const decoder = new TextDecoder(charset);
  const text = decoder.decode(body);
  // Older versions of Node.js read these bytes of windows-1252 as control characters.
  return decoder.encoding === 'windows-1252'
    ? text.replace(/[\x80-\x9f]/g, (mark) => WINDOWS_MARKS[mark.charCodeAt(0) - 0x80] ?? mark)
    : text;
}

const WINDOWS_MARKS = [...'€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8dŽ\x8f\x90‘’“”•–—˜™š›œ\x9džŸ'];

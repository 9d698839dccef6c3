/** Reads a text file in UTF-8 or, as older programs of Windows store it, in the Chinese or Western European encoding. */
export async function readTextFile(file: File): Promise<string> {
  const text = await file.text();
  const unread = text.match(/\uFFFD/g)?.length ?? 0;
  const read = text.match(/[^\0-\x7F\uFFFD]/g)?.length ?? 0;
  // A text in UTF-8 may have damaged characters, too.
  if (unread <= read) return text;
  const bytes = new Uint8Array(await file.arrayBuffer());
  return new TextDecoder(isChinese(bytes) ? 'gb18030' : 'windows-1252').decode(bytes);
}

/** Most Chinese characters take two bytes that no English letter has. Accented letters take one, and rarely stand together. */
function isChinese(bytes: Uint8Array): boolean {
  let pairs = 0;
  let singles = 0;
  for (let place = 0; place < bytes.length; place++) {
    if (!isHigh(bytes[place])) continue;
    if (isHigh(bytes[place + 1])) {
      pairs += 1;
      place += 1;
    } else singles += 1;
  }
  return pairs > singles;
}

const isHigh = (byte = 0) => byte >= 0x80;

/** The size of a text in UTF-8. Counting is many times faster than encoding a text of several megabytes. */
export function getByteLength(text: string): number {
  let bytes = text.length;
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at);
    if (code < 0x80) continue;
    const isHalfOfPair = code >= 0xd800 && code < 0xe000;
    bytes += code < 0x800 || isHalfOfPair ? 1 : 2;
  }
  return bytes;
}

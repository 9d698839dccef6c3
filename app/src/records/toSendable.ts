import { isRecord } from '../utils/isRecord';

/**
 * Removes halves of emojis and characters with the code 0, which the backend's database refuses. A cut
 * text may end with such a half, and a single one would keep this device from ever syncing.
 */
export function toSendable(text: string): string {
  if (!/\\u(?:0000|d[89a-f])/i.test(text)) return text;
  try {
    return JSON.stringify(clean(JSON.parse(text)));
  } catch {
    return text;
  }
}

function clean(value: unknown): unknown {
  if (typeof value === 'string') return cleanText(value);
  if (Array.isArray(value)) return value.map(clean);
  if (!isRecord(value)) return value;
  const members = Object.entries(value).map(([name, member]) => [cleanText(name), clean(member)]);
  return Object.fromEntries(members);
}

const cleanText = (text: string) => text.replaceAll('\0', '').replace(/\p{Surrogate}/gu, '\uFFFD');

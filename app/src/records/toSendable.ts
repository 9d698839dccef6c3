import { isRecord } from '../utils/isRecord';

/**
 * The cloud's database takes no half emoji, as a cut text may end with one, and no character with the
 * number 0. A single one would keep this device from ever sending anything again.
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

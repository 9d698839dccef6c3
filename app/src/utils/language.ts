/** The only value that is stored as plain text and not as JSON. The site uses it too. */
export const LANGUAGE_KEY = 'nefo-language';

/** The standard tag for any stored notation. Chinese if the value is no language. */
export function normalizeLanguageTag(value: unknown): string {
  if (typeof value !== 'string') return 'zh-CN';
  try {
    return Intl.getCanonicalLocales(unquote(value))[0] ?? 'zh-CN';
  } catch {
    return 'zh-CN';
  }
}

/** Older versions stored the tag as JSON, sometimes twice. */
function unquote(text: string): string {
  const tag = text.trim();
  return /^".*"$/.test(tag) ? unquote(JSON.parse(tag)) : tag;
}

/** The notation in which a chosen language is stored. */
export function normalizeLanguageChoice(value: unknown): string | null {
  const tag = typeof value === 'string' ? value.trim() : '';
  if (tag === 'zh') return 'zh-CN';
  if (tag.startsWith('en-')) return 'en';
  return tag || null;
}

/** The language of the interface for a tag, or null if it has none of that language. */
export function normalizeUiLanguage(value: unknown): 'zh-CN' | 'en' | null {
  const tag = typeof value === 'string' ? value.trim().toLowerCase() : '';
  if (tag.startsWith('zh')) return 'zh-CN';
  return tag.startsWith('en') ? 'en' : null;
}

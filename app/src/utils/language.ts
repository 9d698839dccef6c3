/** The one stored value that is plain text and no JSON. Pages, the site and the shell share it. */
export const LANGUAGE_KEY = 'nefo-language';

/** The canonical tag in any stored form, Chinese for what is none. */
export function normalizeLanguageTag(value: unknown): string {
  if (typeof value !== 'string') return 'zh-CN';
  try {
    return Intl.getCanonicalLocales(unquote(value))[0] ?? 'zh-CN';
  } catch {
    return 'zh-CN';
  }
}

/** Older versions stored the tag as JSON, and sometimes that text as JSON again. */
function unquote(text: string): string {
  const tag = text.trim();
  return /^".*"$/.test(tag) ? unquote(JSON.parse(tag)) : tag;
}

/** The form in which a chosen language is stored. */
export function normalizeLanguageChoice(value: unknown): string | null {
  const tag = typeof value === 'string' ? value.trim() : '';
  if (tag === 'zh') return 'zh-CN';
  if (tag.startsWith('en-')) return 'en';
  return tag || null;
}

/** The language in which the interface speaks for a tag; null where it speaks none of that kind. */
export function normalizeUiLanguage(value: unknown): 'zh-CN' | 'en' | null {
  const tag = typeof value === 'string' ? value.trim().toLowerCase() : '';
  if (tag.startsWith('zh')) return 'zh-CN';
  return tag.startsWith('en') ? 'en' : null;
}

import { normalizeUiLanguage } from '../../src/utils/language';
import { DESKTOP_UI_STRINGS, type DesktopUiStrings } from './desktop-ui-strings';

export type DesktopLocale = keyof typeof DESKTOP_UI_STRINGS;

export const normalizeDesktopLocale = (locale: unknown): DesktopLocale =>
  normalizeUiLanguage(locale) ?? 'zh-CN';

/** What the user chose comes before what a page asks for, and that before the system's language. */
export function getDesktopLocale(
  preferences: { language?: unknown } | null | undefined,
  preferredLocale: unknown,
  systemLocale: string,
): DesktopLocale {
  return normalizeDesktopLocale(preferences?.language || preferredLocale || systemLocale);
}

export const getDesktopUiStrings = (locale: unknown): DesktopUiStrings =>
  DESKTOP_UI_STRINGS[normalizeDesktopLocale(locale)];

/** Placeholders without a value stay. */
export function interpolateDesktopMessage(
  template: string,
  values: Record<string, unknown> = {},
): string {
  return Object.entries(values).reduce(
    // As a text, a value such as `$&` would stand for something else.
    (text, [key, value]) => text.replaceAll(`{{${key}}}`, () => String(value)),
    template,
  );
}

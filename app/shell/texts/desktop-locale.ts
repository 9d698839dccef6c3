import { normalizeUiLanguage } from '../../src/utils/language';
import { DESKTOP_UI_STRINGS, type DesktopUiStrings } from './desktop-ui-strings';

export type DesktopLocale = keyof typeof DESKTOP_UI_STRINGS;

export const normalizeDesktopLocale = (locale: unknown): DesktopLocale =>
  normalizeUiLanguage(locale) ?? 'zh-CN';

/** The user's choice comes first, then the language that a page asks for, then that of the system. */
export function getDesktopLocale(
  preferences: { language?: unknown } | null | undefined,
  preferredLocale: unknown,
  systemLocale: string,
): DesktopLocale {
  return normalizeDesktopLocale(preferences?.language || preferredLocale || systemLocale);
}

export const getDesktopUiStrings = (locale: unknown): DesktopUiStrings =>
  DESKTOP_UI_STRINGS[normalizeDesktopLocale(locale)];

/** Fills in the placeholders of a text. Those without a value stay. */
export function interpolateDesktopMessage(
  template: string,
  values: Record<string, unknown> = {},
): string {
  return Object.entries(values).reduce(
    // Given as a text, a value such as `$&` would have a special meaning.
    (text, [key, value]) => text.replaceAll(`{{${key}}}`, () => String(value)),
    template,
  );
}

/*
 * Lists the shortcuts of the pages and changes them one at a time in a single storage item. Both
 * ways read the item through `readStored` and bring it to a full map, in which a default stands
 * for each missing or damaged entry. A change is checked against that map and then written
 * together with what was read, so that a change made in between can be noticed. Listing accepts a
 * page that doesn't answer, but changing doesn't.
 */
import type { AppShortcutSetting } from '../../src/bridge/requests';
import { type AppShortcut, DEFAULT_SHORTCUTS } from '../../src/records/appShortcuts';
import { isRecord } from '../../src/utils/isRecord';
import type { AppShortcutsPart, Shell } from '../main/shell';
import type { Application } from '../runtime/desktopRuntime';
import {
  type DesktopLocale,
  getDesktopLocale,
  getDesktopUiStrings,
  interpolateDesktopMessage,
} from '../texts/desktop-locale';

const APP_SHORTCUTS_STORAGE_KEY = 'nefo-shortcuts-v4';

type AppShortcutId = keyof typeof DEFAULT_SHORTCUTS;
type AppShortcutMap = Record<AppShortcutId, AppShortcut>;

type Deps = Pick<
  Shell,
  | 'readDesktopPreferences'
  | 'getCompleteSettingsState'
  | 'readRendererStorageItems'
  | 'writeRendererStorageItem'
> & { runtime: { application: Pick<Application, 'locale'> } };

/**
 * The shortcuts that work within the pages. They stand in page storage, and the settings change
 * them there.
 */
export function createAppShortcuts(shell: Deps): AppShortcutsPart {
  async function listAppShortcuts(locale: DesktopLocale): Promise<AppShortcutSetting[]> {
    const texts = getDesktopUiStrings(locale).appShortcuts;
    // This read isn't strict: if no item comes back, the defaults are listed.
    const shortcuts = readAppShortcutMap(await readStored());
    return APP_SHORTCUT_IDS.map((id) => ({
      id,
      ...texts[id],
      shortcut: shortcuts[id],
      label: shortcuts[id].label,
      defaultShortcut: DEFAULT_SHORTCUTS[id],
      defaultLabel: DEFAULT_SHORTCUTS[id].label,
    }));
  }

  async function updateAppShortcut(id: unknown, shortcut: unknown, asked?: unknown) {
    const { locale: systemLocale } = shell.runtime.application;
    const locale = getDesktopLocale(shell.readDesktopPreferences(), asked, systemLocale);
    const { messages, appShortcuts: texts } = getDesktopUiStrings(locale);
    // The state is read when the answer is given, so after a write it already has the new
    // shortcut.
    const answer = async (success: boolean, message: string) => ({
      success,
      message,
      state: await shell.getCompleteSettingsState(locale),
    });

    // Comparing with the list narrows the type and refuses names that each object inherits, such
    // as `constructor`.
    const known = APP_SHORTCUT_IDS.find((known) => known === id);
    if (!known) return answer(false, messages.shortcutMissing);
    try {
      // If the page didn't answer, it may still hold shortcuts, which the defaults must not
      // replace.
      const stored = await readStored({ strict: true });
      const shortcuts = readAppShortcutMap(stored);
      // Null and other values that are no shortcut give the default, which is how a shortcut is
      // reset.
      const changed = normalizeAppShortcutShape(shortcut, DEFAULT_SHORTCUTS[known]);
      // A shortcut that is switched off has no code and clashes with nothing. Without that check,
      // two of them with the same modifiers would count as the same keys.
      const holder = APP_SHORTCUT_IDS.find(
        (other) => other !== known && changed.code && isSame(shortcuts[other], changed),
      );
      if (holder) {
        const { title } = texts[holder];
        return answer(false, interpolateDesktopMessage(messages.shortcutTaken, { title }));
      }
      // The order of the spreads matters: unknown entries of the stored record survive, the
      // normalized shortcuts replace damaged ones, and the change comes last. If the stored value
      // was no record, `stored` is undefined and no expected value is passed.
      const isWritten = await shell.writeRendererStorageItem(
        APP_SHORTCUTS_STORAGE_KEY,
        { ...stored, ...shortcuts, [known]: changed },
        stored && { expectedValue: stored },
      );
      // As the answer isn't awaited, a failure to read the state goes to the caller. It doesn't
      // reach the `catch`, which would report a finished write as refused.
      if (isWritten) return answer(true, messages.shortcutUpdated);
    } catch {}
    return answer(false, messages.shortcutUnavailable);
  }

  async function readStored(options?: { strict: boolean }) {
    const items = await shell.readRendererStorageItems([APP_SHORTCUTS_STORAGE_KEY], options);
    const stored = items[APP_SHORTCUTS_STORAGE_KEY] ?? {};
    // An empty record means that nothing is stored yet, undefined that the stored value is
    // unusable.
    return isRecord(stored) ? stored : undefined;
  }

  return { listAppShortcuts, updateAppShortcut };
}

function readAppShortcutMap(stored: Record<string, unknown> = {}): AppShortcutMap {
  const entries = APP_SHORTCUT_IDS.map((id) => [
    id,
    normalizeAppShortcutShape(stored[id], DEFAULT_SHORTCUTS[id]),
  ]);
  return Object.fromEntries(entries);
}

/**
 * Reads a shortcut. If its code is null, it is switched off. Anything that is no shortcut gives the
 * fallback.
 */
export function normalizeAppShortcutShape<Fallback extends AppShortcut | null = null>(
  value: unknown,
  fallback = null as Fallback,
): AppShortcut | Fallback {
  const shortcut = isRecord(value) && value.code !== '' ? value : fallback;
  const isNamed = shortcut?.code === null || typeof shortcut?.code === 'string';
  // A record whose code is missing or of the wrong type borrows the code of the fallback but keeps
  // its own modifiers. With a fallback on `KeyB`, `{ shiftKey: true }` becomes Shift and `KeyB`.
  // An empty code has already led to the whole fallback.
  const code = isNamed ? (shortcut.code as string | null) : fallback?.code;
  if (!shortcut || code === undefined) return fallback;
  const { altKey, ctrlKey, metaKey, shiftKey, label } = shortcut;
  // A label of mere blanks counts as missing. The label of the fallback comes next, then the code,
  // and a shortcut without either gets an empty label.
  return {
    code,
    altKey: Boolean(altKey),
    ctrlKey: Boolean(ctrlKey),
    metaKey: Boolean(metaKey),
    shiftKey: Boolean(shiftKey),
    label: (typeof label === 'string' && label.trim()) || fallback?.label || code || '',
  };
}

/**
 * The order of the defaults is the order of the list in the settings.
 */
const APP_SHORTCUT_IDS = Object.keys(DEFAULT_SHORTCUTS) as AppShortcutId[];

/** Whether both shortcuts have the same keys, whatever their labels say. */
const isSame = (left: AppShortcut, right: AppShortcut): boolean =>
  KEYS.every((field) => left[field] === right[field]);

/**
 * The label is left out on purpose of the comparison: two names for the same keys still clash.
 */
const KEYS = ['code', 'altKey', 'ctrlKey', 'metaKey', 'shiftKey'] as const;

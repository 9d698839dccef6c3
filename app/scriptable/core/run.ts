import type { Phone } from '../phone';
import { readObject } from './readObject';

declare const Keychain: Phone['Keychain'];

export type ScriptableSettings = {
  /** Where the tasks live. The board is always in the cloud. */
  mode: 'cloud' | 'local' | 'reminders';
  url?: string;
  token?: string;
  /** The list of reminders that takes the place of the cloud. */
  calendarId?: string;
  calendarTitle?: string;
};

/** What this run of a script works with. */
export const run = {
  title: '',
  settings: null as ScriptableSettings | null,
  /** The files of the list as it was last read, and of the writes whose outcome is open. */
  cache: '',
  journal: '',
};

export const ORIGIN: string = import.meta.env.VITE_PUBLIC_ORIGIN;

export function readSettings(entry: string): ScriptableSettings | null {
  const stored = Keychain.contains(entry) ? readObject(Keychain.get(entry)) : null;
  return stored && { mode: 'cloud', ...stored };
}

export function saveSettings(entry: string, settings: ScriptableSettings) {
  Keychain.set(entry, JSON.stringify(settings));
  run.settings = settings;
}

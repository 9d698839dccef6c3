import type { Phone } from '../phone';
import { readObject } from './readObject';

declare const Keychain: Phone['Keychain'];

export type ScriptableSettings = {
  /** Where the tasks are stored. The board is always in the cloud. */
  mode: 'cloud' | 'local' | 'reminders';
  url?: string;
  token?: string;
  /** The list of reminders that holds the tasks in the mode `reminders`. */
  calendarId?: string;
  calendarTitle?: string;
};

/** The state of the running script. */
export const run = {
  title: '',
  settings: null as ScriptableSettings | null,
  /** The files with the last list that was read, and with the changes whose outcome is unknown. */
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

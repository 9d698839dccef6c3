import { cutAtDamage } from '../records/read/cutAtDamage';
import { isJson } from '../utils/isJson';
import { letPageWork } from '../utils/letPageWork';
import { getLastText } from './parsedText';
import { guards, parseOr, readText, writeDefaultText, writeText } from './storedText';
import { isSyncedKey } from './syncKeys';
import { forgetSynced } from './userChanges';

/** What could not be read of a damaged text is listed under this prefix and the text's own key. */
export const DAMAGED = 'nefo-damaged-';
export type DamagedKey = `${typeof DAMAGED}${string}`;

/** Set until the user has closed the message about a damaged text. It belongs to this device, so no backup holds it. */
const UNTOLD = 'tavrin-damage-untold';
export const isDamageUntold = () => readText(UNTOLD) !== null;
export const forgetDamage = () => writeText(UNTOLD, null);

export const isDamagedKey = (key: string): key is DamagedKey => key.startsWith(DAMAGED);
export const listDamagedKeys = () => listKeys().filter(isDamagedKey);

/** Keys that are left alone: their texts are no JSON, can be lost without harm, or are such lists themselves. */
const OTHERS = /^(?!nefo-)|^nefo-(damaged-|language$|last-sync$|link-metadata$|sync-|vault-)/;

/** In characters. Reading longer texts would hold up the first screen. */
const LONG = 50_000;

/**
 * A power cut can leave half a text in storage. Of a list, every complete record before the damage stays; all
 * else begins anew. What could not be read is kept under a key of its own. To be called before any screen
 * reads storage: long texts that look whole are read only later, or before their first change.
 */
export async function mendTexts(later: Promise<unknown>) {
  for (const key of listKeys()) {
    if (OTHERS.test(key)) continue;
    const text = readText(key) ?? '';
    const looksWhole = text.at(-1) === (text[0] === '[' ? ']' : '}');
    if (text.length > LONG && looksWhole) guardText(key);
    else tryToMend(key);
  }
  await later;
  for (const key of [...guards.keys()]) {
    await letPageWork();
    tryToMend(key);
  }
}

function listKeys(): string[] {
  try {
    return Object.keys(localStorage);
  } catch {
    // The browser refuses this page its storage.
    return [];
  }
}

function guardText(key: string) {
  guards.set(key, () => {
    if (mendText(key)) throw new Error(`What was stored under ${key} has only now been mended`);
  });
}

function tryToMend(key: string) {
  try {
    mendText(key);
  } catch (error) {
    console.warn('No room to mend', key, error);
  }
}

/**
 * Answers whether the text was damaged. If there is no room to keep what can't be read, it throws, and the
 * text stays as it was.
 */
function mendText(key: string): boolean {
  const text = readText(key);
  guards.delete(key);
  if (text === null || text === getLastText(key) || isJson(text)) return false;
  // Half a layout would hide modules.
  const [list, rest] = key === 'nefo-layout' ? [null, text] : cutAtDamage(text);
  try {
    if (rest) keepRest(DAMAGED + key, rest);
    if (isSyncedKey(key)) forgetSynced(key);
    writeDefaultText(key, list);
  } catch (error) {
    guardText(key);
    throw error;
  }
  return true;
}

/** Two windows may find the same damage, but its rest is kept only once. */
function keepRest(key: string, rest: string) {
  const text = readText(key);
  const kept = text === null ? [] : [parseOr<unknown>(text, text)].flat();
  if (!kept.includes(rest)) writeText(key, JSON.stringify([...kept, rest]));
  writeText(UNTOLD, 'true');
}

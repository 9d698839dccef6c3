/*
 * Settles the page's language. A stored choice wins and is only normalized; otherwise the country
 * reported by `countryUrl` decides between Chinese and English. Without such an address the
 * current language of `i18n` is set, and a failed lookup is logged and changes nothing.
 */
import { readText } from '../storage/storedText';
import { LANGUAGE_KEY, normalizeLanguageChoice, normalizeLanguageTag } from '../utils/language';
import { i18n, setLanguage } from './i18n';
import { settings } from './settings';

let detection: Promise<void> | undefined;

/** Chooses the first language by country or else by browser. Runs once per page. */
export function autoDetectLanguage() {
  // Keeps the promise rather than its result, so calls made during the lookup share one request.
  detection ??= detectLanguage(settings.countryUrl);
  return detection;
}

export async function detectLanguage(countryUrl: string | undefined) {
  const stored = readText(LANGUAGE_KEY);
  if (stored) return repairStoredLanguage(stored);
  if (!countryUrl) return setLanguage(i18n.language);
  try {
    const inChina = (await lookUpCountry(countryUrl)) === 'CN';
    // The user may have chosen a language meanwhile.
    if (readText(LANGUAGE_KEY)) return;
    setLanguage(inChina ? 'zh-CN' : 'en');
    console.log(`Auto-switched to ${inChina ? 'Chinese' : 'English'} based on location.`);
  } catch (error) {
    console.warn('Failed to detect location for language setting:', error);
  }
}

function repairStoredLanguage(stored: string) {
  const tag = normalizeLanguageChoice(normalizeLanguageTag(stored));
  if (tag !== stored) setLanguage(tag);
  if (stored.startsWith('"')) console.log('Repaired double-quoted language tag:', stored, tag);
  else console.log('Language already set to:', tag);
}

async function lookUpCountry(url: string): Promise<string> {
  const response = await fetch(url);
  // A refused answer becomes an empty object, so it fails the check below just as a body without a
  // country does.
  const { country } = response.ok ? await response.json() : {};
  if (typeof country !== 'string') throw new Error('Geo API failed');
  console.log('Detected country:', country);
  return country;
}

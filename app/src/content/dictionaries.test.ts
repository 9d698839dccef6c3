/*
 * Guards the dictionaries against drifting apart: between the two languages, and between the
 * locale files and the messages bundled with the application. The helpers flatten nested messages
 * into dotted keys, so that whole dictionaries can be compared at once.
 */
import { expect, test } from 'vitest';
import { readLocale } from '../../../scripts/build/localeFiles';
import { EN_MESSAGES } from './en';
import { ZH_CN_MESSAGES } from './zhCN';

test('both languages have the same texts, with the same placeholders in them', () => {
  expect(outlineOf(readLocale('en'))).toEqual(outlineOf(readLocale('zh-CN')));
});

test('the dictionary of the web site holds all of the application’s texts', () => {
  // The site may hold more texts than the application, so only the application's part has to
  // match.
  expect(readLocale('en')).toMatchObject(EN_MESSAGES);
  expect(readLocale('zh-CN')).toMatchObject(ZH_CN_MESSAGES);
});

test('settings are escaped in the legal texts', () => {
  const settings = { VITE_OWNER_NAME: 'Ann & <b>Bo</b>' };
  const text = JSON.stringify(readLocale('en', settings).privacy_policy_page);
  expect(text).toContain('Ann &amp; &lt;b>Bo&lt;/b>');
  expect(text).not.toContain('%VITE_');
});

test('every English singular has its plural', () => {
  const english = new Map(textsOf(EN_MESSAGES));
  const singulars = [...english.keys()].filter((key) => key.endsWith('_one'));
  // The plural may stand under the bare key or under the one ending in "_other".
  const plurals = singulars.filter(
    (key) => english.has(withoutPlural(key)) || english.has(`${withoutPlural(key)}_other`),
  );
  expect(plurals).toEqual(singulars);
});

function outlineOf(messages: object): Set<string> {
  const texts = textsOf(messages)
    // Only the English text names the new level.
    .filter(([key]) => key !== 'levelUp.reachedLevel');
  // A key "days_one" with the text "{{count}} day" becomes "days: {{count}}". The set merges it
  // with an equal plural, so a language with a single form still matches.
  return new Set(texts.map(([key, text]) => `${withoutPlural(key)}: ${valuesIn(text)}`));
}

function textsOf(node: object, path = ''): [string, string][] {
  return Object.entries(node).flatMap(([name, value]) =>
    typeof value === 'string' ? [[path + name, value]] : textsOf(value, `${path}${name}.`),
  );
}

function withoutPlural(key: string): string {
  return key.replace(/_(one|other)$/, '');
}

function valuesIn(text: string): string {
  // A blank text is marked, as it would otherwise look like one without placeholders.
  if (!text.trim()) return 'empty!';
  // Sorting allows each language its own word order.
  return (text.match(/{{\w+}}|<\/?\w+>/g) ?? []).sort().join(' ');
}

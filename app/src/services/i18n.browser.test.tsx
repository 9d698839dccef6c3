/*
 * Checks how the interface language is chosen, stored and switched while the page runs. The tests
 * share one i18n instance and one storage key, and a case that sets no stored language relies on
 * that key being empty.
 */
import { useTranslation } from 'react-i18next';
import { expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { autoDetectLanguage, detectLanguage } from './autoDetectLanguage';
import { i18n, setLanguage } from './i18n';

test('a chosen language is shown at once, even if another window chose it', async () => {
  const screen = await render(<Age />);
  await expect.element(screen.getByText('1 day')).toBeVisible();

  setLanguage('zh');
  await expect.element(screen.getByText('1 天')).toBeVisible();
  expect(document.documentElement.lang).toBe('zh-CN');
  expect(localStorage.getItem('nefo-language')).toBe('zh-CN');

  // A storage event reaches only the other windows, so the write has to come from a second one to
  // be heard here. The tag "en-GB" ends up as the "en" dictionary.
  openSecondWindow().localStorage.setItem('nefo-language', '"en-GB"');
  await expect.element(screen.getByText('1 day')).toBeVisible();
});

function Age() {
  const { t } = useTranslation();
  return <p>{t('pasteBoard.links.referenceElapsedDays', { count: 1 })}</p>;
}

/**
 * A data URL answers without a network. JSON.stringify drops an undefined country, so answer()
 * yields {}.
 */
const answer = (country?: string) => `data:application/json,${JSON.stringify({ country })}`;

test.each([
  ['a stored language stays', 'fr', answer('CN'), 'en', 'fr'],
  ['an older notation is repaired', '"\\"en\\""', answer('CN'), 'en', 'en'],
  ['China starts in Chinese', null, answer('CN'), 'zh-CN', 'zh-CN'],
  ['other countries start in English', null, answer('DE'), 'en', 'en'],
  ['without a service for the country the browser decides', null, undefined, 'en', 'en'],
  ['a look-up that failed is tried again at the next start', null, answer(), 'en', null],
])('%s', async (_rule, stored, countryUrl, language, storedThen) => {
  if (stored) localStorage.setItem('nefo-language', stored);
  await detectLanguage(countryUrl);
  // The storage listener does not wait for the dictionary to load, so the language may change
  // later than the stored value.
  await expect.poll(() => i18n.language).toBe(language);
  expect(localStorage.getItem('nefo-language')).toBe(storedThen);
});

test('the country is looked up once per page', async () => {
  const ask = vi.spyOn(window, 'fetch');
  // Both calls start before either has an answer, so a stored result cannot spare the second
  // request.
  await Promise.all([autoDetectLanguage(), autoDetectLanguage()]);
  expect(localStorage.getItem('nefo-language')).toBe('en');
  expect(ask).toHaveBeenCalledOnce();
});

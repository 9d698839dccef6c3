/*
 * Checks the notebook in a real browser, because what is visible depends on container queries and
 * computed styles. The three sample releases cover the cases that differ: both pages, a release
 * for agents, and one without formal items. The last test renders the item list alone, to check
 * its badges and bold words.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { ReleaseNoteItem, ReleaseNotesEntry } from '../../records/releaseNotes';
import { setLanguage } from '../../services/i18n';
import { ChangelogItemList } from './ChangelogItemList';
import { ChangelogPaperView } from './ChangelogPaperView';

/**
 * The title serves as the version too, and the Chinese title differs from it by its mark at the
 * end, which shows whether the language has changed.
 */
const release = (
  title: string,
  everyday: string,
  formal: string[],
  audience?: 'agent',
): ReleaseNotesEntry => {
  const notes = { highlights: [{ text: everyday }], formal: formal.map((text) => ({ text })) };
  return {
    date: '2026-09-18',
    version: title,
    title: { 'zh-CN': `${title}！`, en: title },
    notes: { 'zh-CN': notes, en: notes },
    audience,
  };
};
const RELEASES = [
  release('Calendar', 'Plan a quiet day.', ['Month view.']),
  release('For builders', 'Nothing new.', ['New fields.'], 'agent'),
  release('Repairs', 'All is well again.', []),
];

test('a narrow notebook shows the selected page, a wide one shows both', async () => {
  await page.viewport(390, 800);
  const screen = await render(<ChangelogPaperView entries={RELEASES} />);
  const everyday = screen.getByText('Plan a quiet day.');
  const formal = screen.getByText('Month view.');
  // This text is hidden at first only because its release is closed; just the first release starts
  // open.
  const onlyPage = screen.getByText('All is well again.');
  // A search by role skips elements that are not displayed, so the hidden release counts as absent
  // although it is rendered.
  const forBuilders = screen.getByRole('heading', { name: 'For builders' });
  await expect.element(everyday).toBeVisible();
  await expect.element(formal).not.toBeVisible();
  await expect.element(onlyPage).not.toBeVisible();
  await expect.element(forBuilders).not.toBeInTheDocument();

  // Once opened, this release has to show its only page in the agent mode as well.
  await screen.getByRole('heading', { name: 'Repairs' }).click();
  await screen.getByRole('button', { name: 'I’m Agent' }).click();
  await expect.element(formal).toBeVisible();
  await expect.element(everyday).not.toBeVisible();
  await expect.element(onlyPage).toBeVisible();
  await expect.element(forBuilders).toBeVisible();

  await page.viewport(1280, 800);
  await expect.element(everyday).toBeVisible();
  await expect.element(formal).toBeVisible();
  await expect.element(screen.getByRole('button')).not.toBeInTheDocument();

  // An opened release stays open when the language changes.
  setLanguage('zh-CN');
  await expect.element(screen.getByRole('heading', { name: 'Repairs！' })).toBeVisible();
  // All sample releases have the same date, so the first match is taken.
  await expect.element(screen.getByText('2026年9月18日').first()).toBeVisible();
  await expect.element(onlyPage).toBeVisible();
});

test('the timeline ends at the last visible release', async () => {
  await page.viewport(390, 800);
  const { container } = await render(<ChangelogPaperView entries={RELEASES.slice(0, 2)} />);
  const goesOn = () =>
    [...container.querySelectorAll('article')].map(
      (release) => getComputedStyle(release, '::before').display !== 'none',
    );
  // In the narrow everyday view the second release is hidden, so the line must already end at the
  // first one.
  expect(goesOn()).toEqual([false, false]);
  await page.viewport(1280, 800);
  await expect.poll(goesOn).toEqual([true, false]);
});

test('badges name the kind, module and platform of a change, and its main words are bold once', async () => {
  // The casts let a type through that the type checker does not know, as data with a newer kind of
  // change might contain.
  const items: ReleaseNoteItem[] = [
    { type: 'other' as 'fix', module: 'Board', text: 'Thanks.', emphasis: 'Sorry' },
    { type: 'other' as 'fix', platform: 'mac', text: 'Wakes up.' },
    { type: 'fix', module: 'Board', platform: 'mac', text: 'Tabs stay tabs.', emphasis: 'abs' },
  ];
  const { container } = await render(<ChangelogItemList items={items} macLabel="Mac" emphasize />);
  // The fix moves to the front, and the unknown types keep their order behind it. "Board" is
  // missing before "Thanks." because a module is named only together with a known kind.
  expect(container.textContent).toBe(
    ['Fixed · Board', 'Mac', 'Tabs stay tabs.', 'Thanks.', 'Mac', 'Wakes up.'].join(''),
  );
  const strong = [...container.querySelectorAll('strong')];
  // "abs" occurs twice in "Tabs stay tabs.", and only the first one, after the "T", is bold.
  // "Sorry" does not occur in its text, so nothing is bold there.
  expect(strong.map((word) => [word.previousSibling?.textContent, word.textContent])).toEqual([
    ['T', 'abs'],
  ]);
});

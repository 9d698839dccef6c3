/*
 * Tests saved layouts in a real browser, with the popover, the dialogs and both hooks working
 * together on the real storage. The tests press buttons as a user would, and then compare the
 * screen with what local storage holds. Time is faked, so names with a time of day are predictable
 * and messages leave when a test advances the clock. A second render after an unmount plays the
 * part of the next start.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { NOW } from '../../../../tests/moment';
import { fillStorage } from '../../../../tests/page/fillStorage';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import { i18n } from '../../services/i18n';
import { readTombstones } from '../../storage/tombstones';
import { useDashboardLayout } from '../layout/useDashboardLayout';
import LayoutPopover from './LayoutPopover';
import LayoutSchemeDialogs from './LayoutSchemeDialogs';
import { useLayoutSchemes } from './useLayoutSchemes';

const playSound = Object.assign(() => undefined, { stopAll() {} });

/**
 * The least dashboard that the tests need. The popover is always open, "Noise" changes the current
 * layout, "Keep" opens the save dialog, and "Sync" exists only while the layout differs from its
 * active scheme.
 */
function Dashboard() {
  const dashboard = useDashboardLayout({ playSound });
  const schemes = useLayoutSchemes({ ...dashboard, playSound });
  return (
    <>
      <button type="button" onClick={() => dashboard.toggleModuleVisibility('noise')}>
        Noise
      </button>
      <button type="button" onClick={() => schemes.setIsSaveDialogOpen(true)}>
        Keep
      </button>
      {schemes.isActiveSchemeDirty && (
        <button type="button" onClick={schemes.syncActiveScheme}>
          Sync {dashboard.activeSchemeName}
        </button>
      )}
      <LayoutPopover
        isOpen
        onClose={() => {}}
        savedLayouts={schemes.savedLayouts}
        currentLayout={dashboard.layout}
        onLoad={schemes.loadLayoutScheme}
        onReset={dashboard.resetLayout}
        onSave={schemes.saveLayoutScheme}
        onUpdate={schemes.updateLayoutScheme}
        onDelete={schemes.deleteLayoutScheme}
      />
      <LayoutSchemeDialogs dashboard={dashboard} schemes={schemes} />
    </>
  );
}

const button = (name: string | RegExp) => page.getByRole('button', { name });
const card = (name: string) => page.getByRole('listitem').filter({ hasText: name });
/**
 * The placeholder differs between saving and renaming. This part of it occurs in both, so the
 * locator finds the field in either state.
 */
const field = page.getByPlaceholder('layout');
/**
 * Reads the storage instead of the screen, so that a change that is shown but not saved fails the
 * test.
 */
const stored = (): LayoutScheme[] => JSON.parse(localStorage.getItem('nefo-saved-layouts') ?? '');
const names = () => stored().map(({ name }) => name);

// "Undo" stays until it is pressed. On a slow machine, its five seconds can be over before.
beforeEach(
  () => void vi.useFakeTimers({ now: NOW, toFake: ['Date', 'setTimeout', 'clearTimeout'] }),
);

/**
 * Submits the popover's form. While a scheme is being renamed, the same steps rename it instead of
 * saving a new one.
 */
async function saveAs(name: string) {
  await field.fill(name);
  await userEvent.keyboard('{Enter}');
}

test('a changed layout is written back into the scheme that it came from', async () => {
  await render(<Dashboard />);
  // The first button of a card loads its layout. Freshly loaded, the layout equals its scheme, so
  // there is nothing to sync.
  await card('Timeline').getByRole('button').first().click();
  await expect.element(button(/^Sync/)).not.toBeInTheDocument();
  await button('Noise').click();
  await button('Sync ⏰ Timeline').click();
  await expect.element(button(/^Sync/)).not.toBeInTheDocument();

  // The layout that the user saved into a preset stays when the preset's name is translated.
  await i18n.changeLanguage('zh-CN');
  // The translation of the stored presets can come after the language change, hence the poll.
  await expect.poll(names).toContain('⏰ 时间线索');
  // The active name has to follow the translation, or the layout would lose its link to the
  // scheme. The quotes are there because the value is stored as JSON.
  expect(localStorage.getItem('nefo-active-scheme-name')).toBe('"⏰ 时间线索"');
  const timeline = stored().find(({ id }) => id === 'timeline');
  // The preset hides the noise module. One press on "Noise" showed it, so `true` proves that the
  // user's change outlived the new name.
  expect(timeline?.layout.find(({ id }) => id === 'noise')?.visible).toBe(true);
});

test('a press loads another layout, and Undo restores the former one with its name', async () => {
  await render(<Dashboard />);
  await card('Inbox Zero').getByRole('button').first().click();
  await button('Noise').click();
  const own = localStorage.getItem('nefo-layout');
  // Drops the times of change, which may differ although the layouts look the same.
  const look = (text: string | null) =>
    JSON.parse(text ?? '').map(({ updatedAt, ...card }: { updatedAt: string }) => card);

  // Loading a scheme and resetting to the default must both be undoable, so both go through the
  // same steps.
  for (const replace of [card('Timeline').getByRole('button').first(), button('Restore')]) {
    await replace.click();
    // Pressed twice on purpose: the second press must not make Undo return to the layout that the
    // first one loaded. A single Undo has to bring back the user's own.
    await replace.click();
    expect(look(localStorage.getItem('nefo-layout'))).not.toEqual(look(own));
    await button('Undo').click();
    expect(look(localStorage.getItem('nefo-layout'))).toEqual(look(own));
    expect(localStorage.getItem('nefo-active-scheme-name')).toMatch('Inbox Zero');
    // `setTimeout` is faked, so the message leaves only when the clock is moved by hand. The next
    // round needs a page without the old "Undo".
    vi.advanceTimersByTime(300);
    await expect.element(button('Undo')).not.toBeInTheDocument();
  }
});

test('a layout that is saved already is not saved again, but can get the new name', async () => {
  await render(<Dashboard />);
  await saveAs('Mornings');
  await saveAs('Evenings');
  // Both names stand for the same layout, so the second is refused. The field keeps its text, as
  // `submit` returns before it clears.
  await expect.element(page.getByRole('alert')).toHaveTextContent('matches "Mornings"');
  await expect.element(field).toHaveValue('Evenings');

  await button('Keep').click();
  const dialog = page.getByRole('dialog', { name: 'Save This Layout' });
  await expect.element(dialog.getByRole('textbox')).toHaveValue('My Layout 10:24');
  // The suggested name is replaced by typing, without being deleted first. Its time, 10:24, comes
  // from the faked clock.
  await userEvent.keyboard('Weekends{Enter}');
  await button('Merge into Existing').click();
  await expect.poll(names).toContain('Weekends');
  expect(names()).not.toContain('Mornings');
  // The three presets and the one merged layout: "Mornings" was renamed, not joined by a copy.
  expect(names()).toHaveLength(4);
});

test('a rename still changes the right scheme after another one was deleted, which can be undone', async () => {
  await render(<Dashboard />);
  await saveAs('Mornings');
  // Without this change, "Evenings" would be refused as a duplicate of "Mornings".
  await button('Noise').click();
  await saveAs('Evenings');
  await card('Evenings').getByRole('button', { name: 'Rename' }).click();
  // Deleting another scheme can shift the places in the list while a rename is open. The name must
  // still reach "Evenings", which the popover remembers by id.
  await card('Mornings').getByRole('button', { name: 'Delete' }).click();
  await saveAs('Nights');
  await expect.poll(names).toContain('Nights');
  expect(names()).not.toContain('Evenings');

  // Only "Mornings" was deleted, so the first tombstone carries its id.
  const [id = ''] = Object.keys(readTombstones()['nefo-saved-layouts'] ?? {});
  // This device's clock may be behind the clock of the device that deleted the layout.
  vi.setSystemTime(Date.now() - 1000);
  await button('Undo').click();
  await expect.poll(names).toContain('Mornings');
  const restored = stored().find((scheme) => scheme.id === id);
  const deletedAt = readTombstones()['nefo-saved-layouts']?.[id] ?? '';
  // The restored layout must be newer than its own deletion even with the clock set back by a
  // second; otherwise the tombstone would still count as the later change.
  expect(restored?.updatedAt && restored.updatedAt > deletedAt).toBe(true);
});

test('a half-written name is kept until it is saved or dropped', async () => {
  const before = await render(<Dashboard />);
  await field.fill('Slow mornings');
  await before.unmount();
  await render(<Dashboard />);
  await expect.element(field).toHaveValue('Slow mornings');
  await card('Timeline').getByRole('button', { name: 'Rename' }).click();
  await field.fill('Hours');
  // Starting another rename first saves the pending one, so "Hours" is stored without Enter.
  await card('Inbox Zero').getByRole('button', { name: 'Rename' }).click();
  await expect.poll(names).toContain('Hours');
  // "Clear" ends the rename, and the unfinished name of the new layout shows again.
  await button('Clear').click();
  await expect.element(field).toHaveValue('Slow mornings');

  const dialog = page.getByRole('dialog', { name: 'Save This Layout' });
  await button('Keep').click();
  await dialog.getByRole('textbox').fill('Evenings');
  // A press beside the dialog.
  await userEvent.click(document.body, { position: { x: 2, y: 2 }, force: true });
  await expect.element(dialog).not.toBeInTheDocument();
  // Closing by a press outside kept the name. The text typed next is added to it, whereas a
  // suggested name is replaced.
  await button('Keep').click();
  await expect.element(dialog.getByRole('textbox')).toHaveValue('Evenings');
  await userEvent.keyboard(' at home');
  await expect.element(dialog.getByRole('textbox')).toHaveValue('Evenings at home');
  // Escape drops the name, so the dialog opens with its suggestion again.
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  await button('Keep').click();
  await expect.element(dialog.getByRole('textbox')).toHaveValue('My Layout 10:24');
});

test('damaged records hide neither the other layouts nor the presets', async () => {
  localStorage.setItem('nefo-deleted-presets', 'null');
  // An empty entry, a number, and a scheme without an id whose layout holds an empty item. The
  // last one still has a name and must be shown.
  localStorage.setItem('nefo-saved-layouts', '[null, 7, { "name": "Evenings", "layout": [null] }]');
  await render(<Dashboard />);
  await expect.element(card('Evenings')).toBeVisible();
  await expect.element(card('Timeline')).toBeVisible();
});

test('a deleted preset does not return at the next start, even if the storage was full', async () => {
  const today = await render(<Dashboard />);
  await expect.element(card('Timeline')).toBeVisible();
  // The deletion is stored in the space that the deleted layout took.
  fillStorage();
  await card('Timeline').getByRole('button', { name: 'Delete' }).click();
  // Three presets less the deleted one.
  await expect.poll(names).toHaveLength(2);
  await today.unmount();
  await render(<Dashboard />);
  await expect.element(card('Inbox Zero')).toBeVisible();
  expect(names()).toHaveLength(2);
  // The missing card alone could have other causes; the tombstone shows that the deletion itself
  // was stored.
  expect(Object.keys(readTombstones()['nefo-saved-layouts'] ?? {})).toHaveLength(1);
});

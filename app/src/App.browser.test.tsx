/*
 * Runs the whole dashboard in a real browser and drives it by keys, clicks and desktop commands,
 * then checks focus, visibility and what `localStorage` holds. Where a test needs stored values,
 * an address or a desktop shell, it sets them before `render`, so that the app starts from them.
 * Changes that come later from outside arrive as a pushed shell command, a call that opens a data
 * tab, or a write from a second window.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { openSecondWindow } from '../../tests/page/secondWindow';
import { App } from './App';
import { createFakeShell } from './bridge/fakeShell';
import { DEFAULT_LAYOUT } from './records/layout/defaultLayout';
import { openDataTab, openStorageMap } from './services/openDataTab';
import { SyncProvider } from './sync/SyncProvider';

/**
 * Locators look for their element anew at each use, so these can be made before a page is rendered
 * and outlive the single test.
 */
const composer = page.getByPlaceholder('Capture a thought');
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Null means that the module is not rendered at all, which is different from a card that is there
 * but hidden.
 */
const card = (id: string) => document.querySelector(`[data-dashboard-card=${id}]`);
const zenButton = page.getByRole('navigation').getByRole('button', { name: 'Zen Mode' });
/**
 * Undefined without a card, so `toBe(false)` asks for a card that exists and is hidden. By
 * default, `checkVisibility` takes no notice of `visibility: hidden`; the option makes it count.
 */
const isShown = (id: string) => card(id)?.checkVisibility({ visibilityProperty: true });
const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');

beforeEach(() => page.viewport(1280, 800));

// Four layers are left one by one: a module over zen mode, then a dialog over zen mode, then zen
// mode itself. A press that left two at once would fail one of the checks in between.
test('Escape leaves what is open, then the module that fills the window, then zen mode', async () => {
  // It arrives later, and moves what is below it.
  localStorage.setItem('nefo-show-reframer', 'false');
  await render(<App />, { wrapper: SyncProvider });
  await expect.element(composer).toBeVisible();
  window.scrollTo(0, 300);
  await zenButton.click();
  await expect.poll(() => isShown('calendar')).toBe(false);
  // Nobody can scroll to where hidden cards were.
  await expect.poll(() => document.documentElement.scrollHeight).toBe(window.innerHeight);
  await button('Brain Dump').click();
  expect(card('brainDump')?.matches('[inert]')).toBe(true);

  // Whatever was open above has used the key for itself.
  const take = (event: Event) => event.preventDefault();
  // An Escape whose default is prevented must leave the module as it is. With `once`, the listener
  // is gone after that press, so the second Escape goes through and gives the card back.
  document.body.addEventListener('keydown', take, { once: true });
  await userEvent.keyboard('{Escape}');
  expect(card('brainDump')?.matches('[inert]')).toBe(true);
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => card('brainDump')?.matches('[inert]')).toBe(false);
  await button('Settings').click();
  await expect.element(page.getByRole('dialog', { name: 'Settings' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.poll(() => isShown('calendar')).toBe(false);
  // Moves away from 300 first. The 300 at the end then has to come from zen mode, which remembers
  // where the page was before it began.
  window.scrollTo(0, 0);
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => isShown('calendar')).toBe(true);
  expect(window.scrollY).toBe(300);
});

test('the task list takes the keyboard, although it was hidden and something else filled the window', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  const layout = DEFAULT_LAYOUT.map((card) => ({ ...card, visible: card.id !== 'brainDump' }));
  localStorage.setItem('nefo-layout', JSON.stringify(layout));
  await render(<App />, { wrapper: SyncProvider });
  await button('September').click();

  // The command has two obstacles: the list is missing from the stored layout, and another module
  // fills the window. The words typed next go in without a click, so the focus must be real.
  shell.push('desktop:command', { type: 'focus-brain-dump' });
  await expect.element(composer).toHaveFocus();
  await userEvent.keyboard('Milk{Enter}');
  await expect.poll(() => read('nefo-tasks')).toMatchObject([{ text: 'Milk' }]);

  await zenButton.click();
  // With no element focused, `b` is a shortcut and not text. It has to end zen mode as well, since
  // the calendar is visible again afterwards.
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('b');
  await expect.element(composer).toHaveFocus();
  await expect.poll(() => isShown('calendar')).toBe(true);
});

test('a start puts in order what older versions and an import have left', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  const own = { code: 'KeyX', label: 'X' };
  // These are raw stored strings, so "sepia" brings its own quotes. The unknown theme ends as
  // `light`, the shortcut that is null and the missing one get their default keys, and the user's
  // own `KeyX` stays.
  Object.assign(localStorage, {
    'nefo-darkmode-v3': '"sepia"',
    'nefo-shortcuts-v4': JSON.stringify({ focusBrainDump: own, toggleSoloMode: null }),
    'nefo-xp': '12',
    'nefo-import-success': 'true',
  });
  await render(<App />, { wrapper: SyncProvider });
  await expect.element(page.getByText('Data restored')).toBeVisible();
  expect(read('nefo-import-success')).toBeNull();
  await expect.poll(() => read('nefo-xp')).toBeNull();
  expect(read('nefo-darkmode-v3')).toBe('light');
  expect(read('nefo-shortcuts-v4')).toMatchObject({
    focusBrainDump: own,
    toggleSoloMode: { code: 'KeyP' },
    toggleFocusTimer: { code: 'KeyF' },
  });
  expect(shell.calls).toContainEqual(['settings:update-preferences', { language: 'en' }]);
});

test('the keyboard goes along into the editing of the layout, and back', async () => {
  await render(<App />, { wrapper: SyncProvider });
  await button('Layouts & Templates').click();
  await button('Edit layout').click();
  await expect.element(page.getByRole('region', { name: 'Edit Canvas' })).toHaveFocus();
  await button('Done').click();
  // `App` takes `Navigation` away while the layout is edited, so the focus has to reach a button
  // that was built anew.
  await expect.element(button('Layouts & Templates')).toHaveFocus();
});

test('an address and the settings lead to the data, and Escape back to the settings', async () => {
  const address = location.href;
  // Registered before the address changes, so that a failing test puts it back, too.
  onTestFinished(() => history.replaceState(null, '', address));
  history.replaceState(null, '', '?panel=data');
  await render(<App />, { wrapper: SyncProvider });
  const data = page.getByRole('dialog', { name: 'Storage & Backups' });
  await expect.element(data).toBeVisible();
  const storageMap = page.getByRole('radio', { name: 'Storage Map' });
  await expect.element(storageMap).not.toBeChecked();
  // The dialog is already open here. Both calls have to switch what it shows, and not just what it
  // would begin with.
  openStorageMap();
  await expect.element(storageMap).toBeChecked();
  const trash = page.getByRole('button', { name: /^Trash Bin/ });
  await expect.element(trash).toHaveAttribute('aria-expanded', 'false');
  openDataTab('trash');
  await expect.element(trash).toHaveAttribute('aria-expanded', 'true');
  await userEvent.keyboard('{Escape}');
  await expect.element(data).not.toBeInTheDocument();

  await button('Help').click();
  await button('Data Management').click();
  await expect.element(data).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(data).not.toBeInTheDocument();
  await expect.element(button('Data Management')).toHaveFocus();
});

test('a command and the key reach the timer once, however often its card is hidden', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  const showTimer = (visible: boolean) => {
    const layout = DEFAULT_LAYOUT.map((card) =>
      card.id === 'timer' ? { ...card, visible } : card,
    );
    // The browser reports a storage change to other windows, not to the one that made it. The
    // write therefore comes from a second window, or the running app would not hear of it.
    openSecondWindow().localStorage.setItem('nefo-layout', JSON.stringify(layout));
  };
  showTimer(false);
  await render(<App />, { wrapper: SyncProvider });
  await expect.element(composer).toBeVisible();

  // Starting and pausing are the same toggle. Had the command arrived twice, the timer would stand
  // at "Resume focus" instead of "Pause".
  shell.push('desktop:command', { type: 'toggle-focus-timer', commandId: 'a' });
  await expect.element(button('Pause')).toBeVisible();
  await expect.poll(() => isShown('calendar')).toBe(false);
  await userEvent.keyboard('f');
  await expect.element(button('Resume focus')).toBeVisible();

  showTimer(false);
  await expect.poll(() => card('timer')).toBeNull();
  showTimer(true);
  // The card was removed and built anew. It must not carry out the earlier command again, which
  // would set the paused timer running.
  await expect.element(button('Resume focus')).toBeVisible();
  expect(read('nefo-timer-active')).toBe(false);
});

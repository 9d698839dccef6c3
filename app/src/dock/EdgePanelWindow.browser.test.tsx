import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { EdgeDockState } from '../bridge/edgeDock';
import { openSurface } from './testSurface';

const OPEN: Partial<EdgeDockState> = { panelPhase: 'open', railMode: 'expanded', railProgress: 1 };
const ISLAND: Partial<EdgeDockState> = {
  side: 'top',
  islandSurfaceWidth: 224,
  islandSurfaceHeight: 28,
};

const button = (name: string | RegExp) => page.getByRole('button', { name });
const store = (records: Record<string, unknown>) => {
  for (const [key, value] of Object.entries(records)) {
    localStorage.setItem(key, JSON.stringify(value));
  }
};

let isNotesBroken = false;
vi.mock('../tools/notes/DesktopNotes', async (importOriginal) => {
  const { default: Notes } = await importOriginal<typeof import('../tools/notes/DesktopNotes')>();
  return {
    default: (props: object) => {
      if (isNotesBroken) throw new Error('A note breaks');
      return <Notes {...props} />;
    },
  };
});

beforeEach(() => page.viewport(600, 680));

test('a module keeps its state while another one is open, and a broken one can be tried again', async () => {
  const { show, getActions } = await openSurface('panel', { ...OPEN, active: 'calendar' });
  const newEvent = page.getByPlaceholder('New event');
  await newEvent.fill('Dentist on');

  vi.spyOn(console, 'error').mockImplementation(() => {});
  isNotesBroken = true;
  show({ active: 'notes' });
  const retry = button('Could not load. Click to retry.');
  await expect.element(retry).toBeVisible();
  await expect.element(newEvent).not.toBeVisible();
  isNotesBroken = false;
  await retry.click();
  expect(getActions()).toContainEqual({ action: 'use' });
  await expect.element(page.getByRole('textbox', { name: 'Note text' })).toBeVisible();

  show({ active: 'calendar' });
  await expect.element(newEvent).toHaveValue('Dentist on');
  await expect.element(newEvent).toBeVisible();
});

test('a button of the dock controls the timer before its module was opened, but not too late', async () => {
  const { push, getActions } = await openSurface('panel', {});
  await expect.poll(getActions).toContainEqual({ action: 'focus-controls-ready' });
  const toggle = (commandId: string | undefined, expiresAt: number) =>
    push('desktop:command', { type: 'toggle-focus-timer', commandId, expiresAt });
  const readActive = () => JSON.parse(localStorage.getItem('nefo-timer-active') ?? 'false');

  toggle(undefined, Date.now() + 5000);
  toggle('a', Date.now() + 5000);
  const answer = (id: string, success: boolean) => ({
    action: 'focus-command-applied',
    id,
    success,
  });
  await expect.poll(getActions).toContainEqual(answer('a', true));
  await expect.poll(readActive).toBe(true);
  await expect.poll(getActions).toContainEqual({ action: 'compact-timer', visible: true });
  toggle('b', Date.now() - 1);
  await expect.poll(getActions).toContainEqual(answer('b', false));
  expect(readActive()).toBe(true);
});

test('the resting island opens the task list and the modules, and shows the focused task', async () => {
  const { show, getActions, forgetActions } = await openSurface('panel', ISLAND);
  await button('Brain Dump').first().click();
  const dots = page.getByRole('button', { name: 'Dynamic Island', exact: true });
  await dots.click();
  expect(getActions()).toContainEqual({ action: 'select', module: 'brainDump' });

  forgetActions();
  const text = 'Ask [Anna](tavrin://board/7) for the key to the cellar, and when she is at home';
  const createdAt = '2026-09-01T08:00:00Z';
  store({
    'nefo-tasks': [
      { id: 1, text: 'Done', done: true, createdAt },
      { id: 2, text, createdAt },
    ],
    'nefo-brain-focused-task-id': 1,
    'nefo-brain-solo-mode': true,
  });
  window.dispatchEvent(new StorageEvent('storage', { key: 'nefo-brain-solo-mode' }));
  await expect.poll(getActions).toEqual([{ action: 'focus-task', visible: true }]);
  show({ islandStatusHeight: 60, islandSurfaceHeight: 60 });
  const task = button(/^Ask Anna for/);
  await task.hover();
  await expect.element(task).toHaveAttribute('title', expect.stringMatching(/^Ask Anna .* home$/));
});

test('beside the camera, the island shows a running timer and playing media, and else nothing', async () => {
  const { show, getActions, forgetActions } = await openSurface('panel', {
    ...ISLAND,
    islandInset: 38,
    islandNotchWidth: 186,
    islandWidth: 334,
    islandSurfaceWidth: 334,
    islandSurfaceHeight: 44,
  });
  const status = page.elementLocator(document.querySelector('.island-status-bar') as Element);
  await expect.element(status).toHaveTextContent('');
  expect(status.getByRole('button').query()).toBeNull();

  store({ 'nefo-timer-paused-left': 61, 'nefo-timer-session-duration': 122 });
  window.dispatchEvent(new StorageEvent('storage', { key: 'nefo-timer-paused-left' }));
  show({ boardMediaAvailable: true, boardPlaying: true });
  await expect.element(status.getByText('01:01')).toBeVisible();
  forgetActions();
  await status.getByRole('button', { name: 'Media playing · Pause' }).click();
  await status.getByRole('button', { name: 'Focus Timer · Play' }).click();
  await status.getByText('01:01').click();
  expect(getActions()).toEqual([
    { action: 'board-media-toggle' },
    { action: 'focus-toggle' },
    { action: 'select', module: 'focus' },
  ]);

  store({ 'nefo-timer-alert': { id: 3, mode: 'focus', strong: false, actualSeconds: 9 } });
  window.dispatchEvent(new StorageEvent('storage', { key: 'nefo-timer-alert' }));
  forgetActions();
  await status.getByRole('button', { name: 'Confirm' }).click();
  await expect.element(status.getByText('01:01')).toBeVisible();
  expect(getActions()).toContainEqual({ action: 'confirm-timer-alert' });
  await userEvent.unhover(status);
});

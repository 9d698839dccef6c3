/*
 * Mounts the toast in a real page, drives it through the window event it listens for, and reads
 * what the page then shows. The first test sends a series of events to one mounted toast. The
 * second prepares a damaged text in local storage before mounting, because that message comes from
 * storage and not from an event. A notice about damage therefore survives an unmount, while a
 * message from an event lives only in the component's state.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { mendTexts } from '../storage/mendTexts';
import type { SyncToastDetail } from '../storage/reportLocalFailure';
import { SyncToast } from './SyncToast';

const close = () => page.getByRole('button', { name: 'Close' }).click();

const categories = [
  { id: 'board', count: 1 },
  { id: 'brainDump', count: 3 },
];

test('each outcome is put in words, and the newest takes the place of the last', async () => {
  await render(<SyncToast />);
  for (const [detail, message] of [
    [
      { kind: 'success', direction: 'pull', count: 4, categories },
      'Downloaded 4 items (Board 1 · Brain Dump 3)',
    ],
    [
      { kind: 'success', direction: 'both', categories: [{ id: 'notes', count: 2 }] },
      'Synced 0 items (notes 2)',
    ],
    [{ kind: 'success', direction: 'push', count: 1 }, 'Uploaded 1 items'],
    [{ kind: 'no_change' }, 'No changes to sync'],
    [{ kind: 'error', reason: 'a & b' }, 'Sync failed: a & b'],
    [{ kind: 'error', reason: 'Request timed out' }, /: Network error, please check/],
    [{ kind: 'error', reason: 'invalid_sync_page' }, 'Sync failed, please try again'],
    [{ kind: 'error', reason: 'TypeError: Failed to fetch' }, /: Network error, please check/],
    [{ kind: 'error' }, 'Sync failed, please try again'],
    [{ kind: 'error', reason: 'Quota!', isFull: true }, 'There is no room on this device'],
    [{ kind: 'error', reason: 'SyntaxError: Bad' }, 'Sync failed, please try again'],
    [{ kind: 'error', scope: 'local', reason: 'x' }, /^Could not save on this device/],
    [{ kind: 'warning' }, /^Could not save on this device/],
    [{ kind: 'signed_out' }, /^You were signed out/],
  ] as [SyncToastDetail, string | RegExp][]) {
    // The rows depend on their order. Neighbours expect different texts, so a message that failed
    // to replace the last would be noticed. The exception is `warning`, a kind that the toast
    // ignores: it passes because the local failure of the row before stays on the screen.
    window.dispatchEvent(new CustomEvent('nefo-sync-toast', { detail }));
    await expect.element(page.getByText(message, { exact: true })).toBeVisible();
  }
});

test('the message about a damaged text comes back after others and reloads until it is closed', async () => {
  // The JSON breaks off inside the second task, so it can't be parsed as it stands.
  localStorage.setItem('nefo-tasks', '[{"id":1,"text":"Tea"},{"id":2,"te');
  await mendTexts(Promise.resolve());
  const damage = page.getByText('on this device was damaged');
  const tellOther = async () => {
    const detail: SyncToastDetail = { kind: 'no_change' };
    window.dispatchEvent(new CustomEvent('nefo-sync-toast', { detail }));
    await expect.element(page.getByText('No changes to sync')).toBeVisible();
    await expect.element(damage).not.toBeInTheDocument();
    await close();
    await expect.element(page.getByText('No changes to sync')).not.toBeInTheDocument();
  };
  const before = await render(<SyncToast />);
  await expect.element(damage).toBeVisible();
  // Unmounting is not closing: only the close button calls `forgetDamage`, so the next mount tells
  // of the damage again.
  await before.unmount();
  await render(<SyncToast />);
  await expect.element(damage).toBeVisible();
  await tellOther();
  await expect.element(damage).toBeVisible();
  await close();
  await expect.element(damage).not.toBeInTheDocument();
  await tellOther();
  // `elements()` looks once without waiting, which is enough because `tellOther` has already
  // waited until the other message was gone.
  expect(damage.elements()).toEqual([]);
});

/*
 * Checks in a real browser how links to cards and tasks look and act when their target is present,
 * archived, deleted, missing or only a local address. Tests about cards mostly fill localStorage,
 * render Row, whose hook reads the stored cards, and then use the link and the dialog behind it.
 * Row shares the cards through a context and drops its link when `onRepair` answers true. Tests
 * about tasks pass them straight into ReferenceTasksContext instead.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { writeStorageList } from '../../storage/writeStorageList';
import { BoardItemsContext } from '../BoardItemsContext';
import { ReferenceTasksContext } from '../taskContexts';
import { BoardReferenceLink } from './BoardReferenceLink';
import { TaskReferenceLink } from './TaskReferenceLink';

const card = (id: number, content: string, more: Partial<BoardItem> = {}): BoardItem => ({
  id,
  type: 'text',
  content,
  ...more,
});

/**
 * Writes JSON under the key before a test renders. A card that is to arrive later goes through
 * `writeStorageList`, since `setItem` fires no storage event in its own page.
 */
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));

/** A task whose text links to card 7, on a page with the stored cards. */
function Row({ onRepair }: { onRepair?: (item: BoardItem | null) => boolean }) {
  const [items] = useAsyncStickyState<readonly BoardItem[]>([], 'nefo-pasteboard');
  // Plays the part of the text: once a repair is stored, the link vanishes from the page.
  const [isLinked, setLinked] = useState(true);
  return (
    <BoardItemsContext value={items}>
      <div data-testid="brain-dump-task-1">
        <input type="checkbox" aria-label="Done" />
        {isLinked && (
          <BoardReferenceLink
            href="tavrin://board/7"
            fallbackTitle="Old name"
            onRepair={
              onRepair &&
              ((item) => {
                const isStored = onRepair(item);
                setLinked(!isStored);
                return isStored;
              })
            }
          />
        )}
      </div>
    </BoardItemsContext>
  );
}

/**
 * One mock serves both events and stays on the window for all tests, so they read its last call
 * and not a count.
 */
const preview = vi.fn((event: Event) => event.preventDefault());
window.addEventListener('board:preview', preview);
window.addEventListener('task:preview', preview);

const link = page.getByRole('link');
const dialog = page.getByRole('dialog');
const button = (name: string) => page.getByRole('button', { name, exact: true });

test('a link to a card shows the card’s present title and opens its preview', async () => {
  // The title is the first line without its heading mark, so `New name` is followed directly by
  // the note that `archivedAt` brings.
  store('nefo-pasteboard', [card(7, '# New name\nMore', { archivedAt: '2026-09-01' })]);
  await render(<Row />);
  await expect.element(link).toHaveTextContent('New name History');
  await link.click();
  expect(preview.mock.lastCall?.[0]).toHaveProperty('detail.id', '7');
  expect(dialog.query()).toBeNull();
});

test.each([
  ['in the trash', { trash: [7] }, 'Deleted', 'The original content was deleted.', ['Restore']],
  ['deleted for good', { deleted: [7] }, 'Deleted', 'The original content was deleted.', []],
  ['not synced yet', {}, 'Unavailable', /reconnect when the content syncs/, []],
])('a link to a card that is %s says so', async (_state, stored, note, message, actions) => {
  const { trash = [], deleted = [] } = stored as { trash?: number[]; deleted?: number[] };
  store(
    'nefo-trash-bin',
    trash.map((id) => ({ content: card(id, 'Gone'), sourceKey: 'nefo-pasteboard' })),
  );
  // For the second case this stores 7 with its date under the name of the list; in the other two
  // the inner object is empty.
  store('nefo-deleted-ids', {
    'nefo-pasteboard': Object.fromEntries(deleted.map((id) => [id, '2026-09-01'])),
  });
  await render(<Row />);
  await expect.element(link).toHaveTextContent(`Old name ${note}`);
  await link.click({ modifiers: ['ControlOrMeta'] });
  await expect.element(page.getByRole('dialog', { name: 'Old name' })).toHaveTextContent(message);
  // The dialog's first button has no text, hence the leading empty string. Comparing the whole
  // list also proves that no Restore is offered where nothing can be restored.
  const buttons = [...dialog.element().querySelectorAll('button')].map((one) => one.textContent);
  expect(buttons).toEqual(['', ...actions]);
});

test('a local address opens in the browser, unless it is the address of a known card or task', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  // Task 12 isn't among the tasks of the context below, so its address stays an address. Task 5
  // is, so its chip shows `Call Anna` instead of the address or `Old name`.
  const task = 'http://localhost:1/brain-dump?task=12';
  await render(
    <ReferenceTasksContext value={[{ id: 5, text: 'Call Anna' }]}>
      <BoardReferenceLink href="http://localhost:1/board/12" />
      <TaskReferenceLink id="12" href={task}>
        {task}
      </TaskReferenceLink>
      <TaskReferenceLink id="5" href="http://localhost:1/brain-dump?task=5">
        Old name
      </TaskReferenceLink>
    </ReferenceTasksContext>,
  );
  await link.filter({ hasText: 'http://localhost:1/board/12' }).click();
  await link.filter({ hasText: task }).click();
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    'http://localhost:1/board/12',
    task,
  ]);
  await expect.element(link.filter({ hasText: 'Call Anna' })).toBeVisible();
});

test('a deleted card can be restored from its link, which then leads to it again', async () => {
  store('nefo-trash-bin', [{ content: card(7, 'Back again'), sourceKey: 'nefo-pasteboard' }]);
  await render(<Row />);
  await link.click();
  await button('Restore').click();
  await expect.element(dialog).not.toBeInTheDocument();
  await expect.element(link).toHaveTextContent(/^Back again$/);
  await expect.element(link).toHaveFocus();
});

test('the dialog says when the missing card arrives by a sync', async () => {
  await render(<Row />);
  await link.click();
  await expect.element(dialog).toHaveTextContent(/cannot be found yet/);
  writeStorageList('nefo-pasteboard', [card(7, 'Here it is')]);
  await expect.element(dialog).toHaveTextContent(/available again/);
});

test('a link can be repaired by the keyboard alone', async () => {
  // Card 7 is absent, so the link is broken, and these two are the candidates to replace it.
  store('nefo-pasteboard', [card(1, 'Paint the wall'), card(2, 'Buy a brush')]);
  // Refuses every repair at first, so the test sees the alert while the dialog stays open.
  const repair = vi.fn((_item: BoardItem | null) => false);
  await render(<Row onRepair={repair} />);
  // The first Tab reaches the checkbox, the second the link.
  await userEvent.tab();
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Close')).toHaveFocus();
  await userEvent.tab({ shift: true });
  await expect.element(button('Convert to text')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Here null asks for plain text in place of the link, while a card asks for a new target.
  expect(repair).toHaveBeenLastCalledWith(null);

  await button('Replace reference').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // Typed without a click into the search box, so choosing `Replace reference` must have put the
  // focus there.
  await userEvent.keyboard('nothing');
  await expect.element(page.getByText(/No matching materials/)).toBeVisible();
  await userEvent.fill(page.getByRole('textbox', { name: 'Replace reference' }), 'brush');
  await expect.element(button('Buy a brush')).toBeVisible();
  repair.mockReturnValue(true);
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(dialog).not.toBeInTheDocument();
  expect(repair.mock.lastCall?.[0]).toMatchObject({ id: 2 });
  // The link is no longer in the text, so its row has the focus.
  await expect.element(page.getByRole('checkbox', { name: 'Done' })).toHaveFocus();
});

test('if only the icon is a link, a press on the title reaches the text around it', async () => {
  const edit = vi.fn();
  const task = { text: 'Call Anna', done: false, completedAt: null, createdAt: '2026-09-17T08:00' };
  await render(
    <ReferenceTasksContext value={[{ ...task, id: 12 }]}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: it only listens. */}
      <p onClick={edit} onDoubleClick={edit}>
        <TaskReferenceLink id="12" iconOnly>
          Old name
        </TaskReferenceLink>
      </p>
    </ReferenceTasksContext>,
  );
  // A double click sends two clicks and a dblclick, and none of them may reach the paragraph. The
  // name comes from the chip's `aria-label`, which joins title and note.
  await page.getByRole('link', { name: 'Call Anna · Sep 17, 08:00' }).dblClick();
  expect(preview.mock.lastCall?.[0]).toHaveProperty('detail.id', '12');
  expect(edit).not.toHaveBeenCalled();
  // The title is outside the link here, so this press bubbles up to the paragraph.
  await page.getByText('Call Anna').click();
  expect(edit).toHaveBeenCalled();
});

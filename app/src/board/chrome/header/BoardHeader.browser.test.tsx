import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardHeaderProps, ClearAll } from '../../boardProps';
import { createItems, TestBoard } from '../TestBoard';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const entry = (name: string) => page.getByRole('menuitem', { name });
const panel = page.getByRole('dialog', { name: 'Layout' });

async function openLayout() {
  await button('More').click();
  await entry('Layout').click();
}

function send(type: 'mousedown' | 'mouseup') {
  const clear = page.getByRole('menuitem').elements().at(-1);
  clear?.dispatchEvent(new MouseEvent(type, { bubbles: true }));
}

test('holding the button for a second clears the cards that were there when the press began', async () => {
  const deleteCards = vi.fn(() => true);
  const clearAll = vi.fn(() => deleteCards) as unknown as ClearAll;
  await render(<TestBoard header={{ clearAll }} />);
  await button('More').click();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });

  send('mousedown');
  await vi.advanceTimersByTimeAsync(900);
  await expect.element(entry('Release to confirm')).toBeVisible();
  send('mouseup');
  await vi.advanceTimersByTimeAsync(1000);
  expect(deleteCards).not.toHaveBeenCalled();

  send('mousedown');
  expect(clearAll).toHaveBeenLastCalledWith('prepare');
  await vi.advanceTimersByTimeAsync(1000);
  expect(deleteCards).toHaveBeenCalledOnce();
  send('mouseup');
  await expect.element(entry('Workspace cleared')).toBeVisible();
  await vi.advanceTimersByTimeAsync(800);
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  await expect.element(button('More')).toHaveFocus();
});

test('the button says when nothing could be cleared, also after a held key', async () => {
  const clearAll = vi.fn(() => false) as unknown as ClearAll;
  await render(<TestBoard header={{ clearAll }} />);
  await button('More').click();
  await userEvent.keyboard('{ArrowUp}{Enter>20}');
  await expect.element(entry('Release to confirm')).toHaveFocus();
  expect(clearAll).toHaveBeenCalledOnce();
  await expect.element(entry('Could not clear. Your content is safe. Try again.')).toBeVisible();
  await userEvent.keyboard('{/Enter}{ArrowDown}');
  await expect.element(entry('Layout')).toHaveFocus();
});

test('the tools disappear with the last card, and their menu is closed when they return', async () => {
  const { rerender } = await render(<TestBoard />);
  await button('More').click();
  await rerender(<TestBoard items={[]} />);
  await expect.element(button('More')).not.toBeInTheDocument();
  await expect.element(page.getByRole('textbox', { name: /Search/ })).not.toBeInTheDocument();
  await rerender(<TestBoard items={createItems(1)} />);
  await expect.element(button('More')).toHaveAttribute('aria-expanded', 'false');
});

test.each<[string, number, string]>([
  ['a board in its card', 0, 'Text'],
  ['the large view', 1, 'Just Text'],
])('the layout of %s', async (_view, tileCount, textLabel) => {
  const isFullscreen = tileCount === 1;
  const { rerender } = await render(
    <TestBoard columns={3} maxAllowedColumns={2} isFullscreen={isFullscreen} />,
  );
  await openLayout();
  const slider = panel.getByRole('slider');
  await expect.element(slider).toHaveValue('2');
  await rerender(<TestBoard columns={3} maxAllowedColumns={4} isFullscreen={isFullscreen} />);
  await expect.element(slider).toHaveValue('3');

  await panel.getByRole('button', { name: textLabel, exact: true }).click();
  await expect
    .element(panel.getByRole('button', { name: textLabel, exact: true }))
    .toHaveAttribute('aria-pressed', 'true');
  expect(panel.getByRole('button', { name: 'Shake it up' }).elements()).toHaveLength(tileCount);
  await panel.getByRole('switch').click();
  await expect.element(button('Reset Order')).toBeVisible();
  const tools = page.getByRole('button', { name: /^(Reset Order|Select Items)$/ }).elements();
  expect(tools[1 - tileCount]?.ariaLabel).toBe('Select Items');

  // A press in the menu beside the large view's panel leaves the panel open.
  await button('More').click();
  await expect.poll(() => panel.elements().length).toBe(tileCount);

  await rerender(<TestBoard columns={3} maxAllowedColumns={1} isFullscreen={isFullscreen} />);
  await expect.element(slider).not.toBeInTheDocument();
});

test('Escape in the menu closes only the menu, but in the layout panel it also reaches the large view', async () => {
  const hear = vi.fn((event: KeyboardEvent) => event.defaultPrevented);
  document.addEventListener('keydown', hear);
  onTestFinished(() => document.removeEventListener('keydown', hear));
  await render(<TestBoard isFullscreen />);
  await button('More').click();
  await userEvent.keyboard('{Escape}');
  await expect.element(button('More')).toHaveFocus();
  expect(hear).not.toHaveBeenCalled();
  await openLayout();
  await userEvent.keyboard('{Escape}');
  await expect.element(panel).not.toBeInTheDocument();
  expect(hear).toHaveReturnedWith(false);
});

test.each<[string, Partial<BoardHeaderProps>, string]>([
  ['some cards', { selectedItems: new Set([1]) }, 'Select All'],
  ['all cards', { selectedItems: new Set([1, 2, 3, 4, 5]) }, 'Deselect'],
  ['no cards of an empty tab', { sortedItemsLength: 0 }, 'Select All'],
])('while %s are selected', async (_which, header, label) => {
  const selectAll = vi.fn();
  await render(<TestBoard header={{ ...header, selectAll }} />);
  await button('Select Items').click();
  await button(label).click();
  expect(selectAll).toHaveBeenCalledOnce();
  const tools = ['Copy selected', 'Move to Workspace', 'Delete selected'].map(button);
  const canAct = tools.map((tool) => !(tool.element() as HTMLButtonElement).disabled);
  expect(canAct).toEqual(tools.map(() => header.selectedItems !== undefined));
  await button('Done').click();
  await expect.element(button('Select Items')).toBeVisible();
});

test('the search opens by its shortcut and stays open while it holds a text', async () => {
  await render(<TestBoard header={{ searchShortcutLabel: 'Cmd + F' }} />);
  const search = page.getByRole('textbox', { name: 'Cmd + F Search' });
  const width = () => (search.element() as HTMLElement).offsetWidth;
  expect(search.element().id).toBe('small-search-input');
  expect(width()).toBe(28);
  (search.element() as HTMLElement).focus();
  await userEvent.keyboard('tea');
  await userEvent.tab();
  await expect.poll(width).toBeGreaterThan(100);
  await button('Clear').click();
  await expect.element(search).toHaveFocus();
  await expect.element(search).toHaveValue('');
});

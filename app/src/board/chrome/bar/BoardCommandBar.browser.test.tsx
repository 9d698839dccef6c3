import axe from 'axe-core';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../../records/card/boardItem';
import type { PlaySound } from '../../../services/useSound';
import type { TabMenu } from '../../boardProps';
import { createItems, TestBoard } from '../TestBoard';
import { TabContextMenu } from './TabContextMenu';

const composer = page.getByRole('textbox', { name: /Enter to send/ });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const tab = (name: string | RegExp) => page.getByRole('tab', { name, exact: true });

function paste(text: string) {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  composer.element().dispatchEvent(event);
}

test.each<[string, string, string, string[], string]>([
  ['a pasted link becomes a card at once', '', ' https://a.com/p ', ['https://a.com/p'], ''],
  [
    'a link that is pasted behind a text becomes part of it',
    'See ',
    'https://a.com/p',
    [],
    'See https://a.com/p',
  ],
  [
    'a pasted text with a link in it stays text',
    '',
    'See https://a.com/p',
    [],
    'See https://a.com/p',
  ],
])('%s', async (_rule, draft, pasted, added, left) => {
  const addItemFromText = vi.fn(async () => true);
  await render(<TestBoard bar={{ addItemFromText }} />);
  await composer.click();
  if (draft) await userEvent.keyboard(draft);
  paste(pasted);
  await expect.element(composer).toHaveTextContent(left);
  expect(addItemFromText.mock.calls.flat()).toEqual(added);
});

test('a pasted link that could not be stored stays in the composer', async () => {
  await render(<TestBoard bar={{ addItemFromText: async () => false }} />);
  await composer.click();
  paste('https://a.com/p');
  await expect.element(composer).toHaveTextContent('https://a.com/p');
});

test.each<[string, string, number]>([
  ['Enter', 'Tea{Enter}', 1],
  ['Enter with Ctrl', 'Tea{Control>}{Enter}{/Control}', 1],
  ['Enter with Shift', 'Tea{Shift>}{Enter}{/Shift}', 0],
  ['Enter after blanks', '  {Enter}', 0],
])('%s', async (_key, keys, sent) => {
  const addItem = vi.fn();
  await render(<TestBoard bar={{ addItem }} />);
  await expect.element(button('Send')).toBeDisabled();
  await composer.click();
  await userEvent.keyboard(keys);
  expect(addItem).toHaveBeenCalledTimes(sent);
});

test('from five tabs on, a button shows all of them', async () => {
  const { rerender } = await render(<TestBoard userTabs={['A', 'B', 'C', 'D']} />);
  await expect.element(button('Expand All')).not.toBeInTheDocument();
  await rerender(<TestBoard userTabs={['Reading', 'A', 'B', 'C', 'D']} />);
  await expect.element(tab('Reading')).toHaveTextContent(/^Reading$/);
  await button('Expand All').click();
  await expect.element(tab(/^Reading/)).toHaveTextContent(/^Reading2$/);
  await expect.element(tab('A')).toHaveTextContent(/^A$/);

  // Even with hundreds of tabs, the cards below must stay visible.
  await rerender(
    <TestBoard userTabs={Array.from({ length: 300 }, (_, place) => `Tab ${place}`)} />,
  );
  await expect.element(tab('Tab 299')).toBeInTheDocument();
  const strip = tab('Tab 299').element().closest('[data-left] > div') as HTMLElement;
  expect(strip.offsetHeight / window.innerHeight).toBeLessThan(0.4);
});

test('a finger opens the menu of the chosen tab by a button', async () => {
  const handleTabContextMenu = vi.fn();
  await render(<TestBoard bar={{ isTouchDevice: true, handleTabContextMenu }} />);
  await expect.element(page.getByRole('button', { name: /^Manage/ })).not.toBeInTheDocument();
  await tab('Home').click();
  await button('Manage tag “Home”').click();
  expect(handleTabContextMenu).toHaveBeenCalledWith(expect.anything(), 'Home');
});

test('a selected tab is scrolled into view, clear of the faded edge', async () => {
  const tabs = Array.from({ length: 30 }, (_, index) => `Tab number ${index}`);
  const playSound = vi.fn() as unknown as PlaySound;
  await render(<TestBoard userTabs={tabs} playSound={playSound} />);
  await expect
    .poll(() => document.querySelector('[data-left=false][data-right=true]'))
    .toBeTruthy();
  const strip = document.querySelector('[data-right=true] > div') as HTMLElement;
  (tab('Tab number 12').element() as HTMLElement).click();
  const gap = () =>
    strip.getBoundingClientRect().right -
    tab('Tab number 12').element().getBoundingClientRect().right;
  await expect.poll(() => Math.round(gap())).toBe(32);
  expect(playSound).toHaveBeenCalledWith('click');
  await expect.poll(() => strip.parentElement?.dataset.left).toBe('true');

  const before = strip.scrollLeft;
  await button('Scroll tabs left').click();
  const step = () => (before - strip.scrollLeft) / strip.clientWidth;
  await expect.poll(step).toBeCloseTo(0.7);
});

test('leaving the field for a new tab creates the tab, unless the field is empty or was left by Escape', async () => {
  const confirmAddTab = vi.fn();
  await render(<TestBoard bar={{ confirmAddTab }} />);
  const field = page.getByRole('textbox', { name: 'New tag...' });
  await button('New Tag').click();
  await composer.click();
  await expect.element(field).not.toBeInTheDocument();

  await button('New Tag').click();
  await userEvent.keyboard('Trips{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  expect(confirmAddTab).not.toHaveBeenCalled();

  await button('New Tag').click();
  await userEvent.keyboard('!');
  await composer.click();
  await expect.poll(() => confirmAddTab.mock.calls).toEqual([['Trips!']]);
});

test('the archive can be filtered by its cards’ tabs, and has no composer', async () => {
  const [first, second, third] = createItems(3) as [BoardItem, BoardItem, BoardItem];
  const items: BoardItem[] = [
    { ...first, archivedAt: '2026-09-01T00:00:00.000Z' },
    { ...second, partition: 'Old' },
    { ...third, partition: 'Gone', archivedAt: '2026-09-01T00:00:00.000Z' },
  ];
  await render(<TestBoard items={items} archivedTabs={['Empty', 'Old']} />);
  await button('History').click();
  const tabs = page.getByRole('tablist', { name: 'Filter by original partition' }).getByRole('tab');
  expect(tabs.elements().map(({ textContent }) => textContent)).toEqual([
    'All3',
    'Empty0',
    'Old1',
    'Unpartitioned1',
    'Gone1',
  ]);
  await expect.element(page.getByRole('status')).toHaveTextContent(/^Archive to keep Board clear/);
  expect(composer.elements()).toHaveLength(0);

  await tab(/^Gone/).click();
  await expect.element(button('Manage archived partition “Gone”')).not.toBeInTheDocument();
  await tab(/^Old/).click();
  await expect.element(button('Manage archived partition “Old”')).toBeVisible();
});

function BoardWithMenu() {
  const [menu, open] = useState<TabMenu>({ tab: null, x: 0, y: 0 });
  const nothing = () => {};
  return (
    <>
      <TestBoard
        bar={{
          handleTabContextMenu: (event, name) => {
            const { left, top } = event.currentTarget.getBoundingClientRect();
            open({ tab: name, x: left, y: top });
          },
        }}
      />
      <TabContextMenu
        tabContextMenu={menu}
        closeTabContextMenu={() => open({ tab: null, x: 0, y: 0 })}
        handleRenameTab={nothing}
        handleArchiveTab={nothing}
        handleRestoreTab={nothing}
        handleDeleteTab={nothing}
      />
    </>
  );
}

test('the menu of a tab opens above the tab, and gives the focus back to it', async () => {
  await render(<BoardWithMenu />);
  (tab('Home').element() as HTMLElement).focus();
  tab('Home')
    .element()
    .dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  const menu = page.getByRole('group', { name: 'More' });
  await expect.element(button('Rename')).toHaveFocus();
  const { bottom } = menu.element().getBoundingClientRect();
  expect(bottom).toBeLessThanOrEqual(tab('Home').element().getBoundingClientRect().top);
  await userEvent.keyboard('{ArrowUp}{Escape}');
  await expect.element(tab('Home')).toHaveFocus();
  await expect.element(menu).not.toBeInTheDocument();
});

test.each([false, true])(
  'everything has a name and its place (large view: %s)',
  async (isFullscreen) => {
    await render(<TestBoard isFullscreen={isFullscreen} archivedTabs={['Old']} />);
    await expect.element(tab(/^All/)).toBeVisible();
    await Promise.all(document.getAnimations().map(({ finished }) => finished));
    const { violations } = await axe.run(document.body, {
      rules: { region: { enabled: false }, 'page-has-heading-one': { enabled: false } },
    });
    expect(
      violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`)),
    ).toEqual([]);
  },
);

/*
 * Renders `QuickAdd` with a fake desktop bridge, drives it by keys, clicks and input-method
 * commands, and checks both the page and the requests it sends. `openQuickAdd` puts the bridge in
 * place before rendering and waits for the focus, so that a test can type at once. By default a
 * submitted text goes into the same `items` array that answers the history request, so a stored
 * task can come back as a row. `hear` gives the payloads of one channel.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { createFakeShell } from '../../bridge/fakeShell';
import type { QuickAddHistory, Requests } from '../../bridge/requests';
import { installImeGuard } from '../../utils/installImeGuard';
import { QuickAdd } from './QuickAdd';

type Item = QuickAddHistory['items'][number];

const field = page.getByRole('combobox');
const rows = page.getByRole('row');

/** Opens the window with a fake desktop application that stores tasks as the main window does. */
async function openQuickAdd(items: Item[] = [], answers: Partial<Requests> = {}) {
  // The `answers` of a test are spread last, so they replace single defaults.
  const shell = createFakeShell({
    'quick-add:get-theme': () => ({ success: true, mode: 'dark', resolvedTheme: 'dark' }),
    'quick-add:set-height': ({ height }) => ({ success: true, height }),
    'quick-add:cancel': () => ({ success: true }),
    'quick-add:keep-text': () => ({ success: true }),
    'quick-add:history': () => ({
      success: true,
      items,
      recentSearches: [{ query: 'milk', count: 3 }],
    }),
    'quick-add:submit': ({ text, taskId = 0 }) => {
      items.unshift(item(Number(taskId), text.replace(/ @.*/, '')));
      return { success: true };
    },
    'quick-add:complete': () => ({ success: true }),
    ...answers,
  });
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<QuickAdd />);
  await expect.element(field).toHaveFocus();
  // Filters the calls anew each time, so it can be polled.
  const hear = (channel: keyof Requests) =>
    shell.calls.filter(([name]) => name === channel).map(([, payload]) => payload);
  return { hear };
}

const item = (id: number, text: string, source: Item['source'] = 'active'): Item => ({
  id,
  text,
  subtasks: [],
  source,
  updatedAt: new Date().toISOString(),
});

// Installed before the page is rendered, so that the guard hears keys first. Vitest calls the
// returned dispose function after each test.
beforeEach(() => installImeGuard());

test('several tasks can be added one after the other', async () => {
  const { hear } = await openQuickAdd();
  await userEvent.keyboard('Tea @tomorrow{Enter}');
  await expect.element(field).toHaveValue('');
  await expect.element(field).toHaveAttribute('placeholder', '添加成功！继续捕捉下一个想法...');
  await expect.element(rows).toHaveTextContent(/^Tea进行中刚刚/);

  // Gives the second Tea a later `updatedAt` than the first.
  vi.setSystemTime(Date.now() + 1000);
  await userEvent.keyboard('Tea{ArrowUp}{ArrowDown}{Enter}');
  await expect.poll(() => rows.elements()).toHaveLength(2);
  expect(hear('quick-add:submit')).toMatchObject([{ text: 'Tea @tomorrow' }, { text: 'Tea' }]);
  await expect.element(field).toHaveAttribute('placeholder', '捕捉一个想法 (Enter)');
});

test('a long text that is pasted or dictated is added whole', async () => {
  const { hear } = await openQuickAdd();
  const text = 'Call Tom about the key. '.repeat(20).trim();
  // Inserts 479 characters in one step, without a key event for each.
  await cdp().send('Input.insertText', { text });
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => hear('quick-add:submit')).toMatchObject([{ text }]);
});

test('texts are sent while earlier ones are being stored, and come back if that fails', async () => {
  // Holds the resolve function of each request, so the test decides when and how storing ends.
  const answers: ((answer: { success: boolean }) => void)[] = [];
  await openQuickAdd();
  const quickAddSubmit = vi.fn(() => new Promise((answer) => answers.push(answer)));
  // Replaced after rendering, so the page has to look up the bridge when it sends.
  vi.stubGlobal('desktopBridge', { ...window.desktopBridge, quickAddSubmit });
  await userEvent.keyboard('Tea{Enter}{Enter}Milk{Enter}Bread');
  // Two calls for three Enters: the second one met an empty field and sent nothing.
  expect(quickAddSubmit.mock.calls).toMatchObject([[{ text: 'Tea' }], [{ text: 'Milk' }]]);
  answers[0]?.({ success: true });
  answers[1]?.({ success: false });
  await expect.element(field).toHaveValue('Milk Bread');
  await userEvent.keyboard('{Enter}');
  answers[2]?.({ success: false });
  // A failed text is put before the field's content with a space between. 'Milk' and 'Bread'
  // became 'Milk Bread'; now the field was empty, so the space ends the text.
  await expect.element(field).toHaveValue('Milk Bread ');
  await userEvent.clear(field);
  // The replaced function adds nothing to `items`, so the history stays empty and this row must
  // come from what the page itself keeps of the accepted text.
  await expect.element(rows).toHaveTextContent(/^Tea进行中/);
});

test('earlier tasks can be found, completed and added again', async () => {
  const { hear } = await openQuickAdd([
    item(0, 'Buy milk'),
    item(2, 'Milk the cow', 'archived'),
    item(3, 'Water the plants', 'cancelled'),
  ]);
  // The history is not shown until the user asks for it with the arrow key.
  expect(rows.elements()).toHaveLength(0);
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(() => rows.elements()).toHaveLength(3);
  await rows.first().getByRole('checkbox', { name: '完成任务' }).click();
  await expect.element(rows.first()).toHaveTextContent('已完成');
  // 0 is a valid id and must not be taken for a missing one.
  expect(hear('quick-add:complete')).toEqual([{ taskId: 0 }]);
  expect(hear('quick-add:submit')).toEqual([]);

  await userEvent.keyboard('m');
  // The name is made of the `query` and `count` in the history answer.
  await page.getByRole('button', { name: 'milk 3' }).click();
  await expect.element(field).toHaveValue('milk');
  await expect.element(rows.first()).toHaveTextContent('直接创建为一条新任务');
  // Enter on a found row sends the text of that task and not the 'milk' in the field.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.poll(() => hear('quick-add:submit')).toMatchObject([{ text: 'Milk the cow' }]);
  // The fake shell has stored a second task with this text by now, hence `first`. A click on a row
  // adds it again just as Enter does.
  await rows.filter({ hasText: 'Milk the cow' }).first().click();
  await expect.poll(() => hear('quick-add:submit')).toHaveLength(2);
});

test('the window is as high as its content, and Escape clears the text before it closes the window', async () => {
  const { hear } = await openQuickAdd([item(1, 'Tea')]);
  // Several heights may be sent while the content changes; the last one counts.
  const lastHeight = () => hear('quick-add:set-height').at(-1);
  await expect.poll(lastHeight).toEqual({ height: 82 });
  await userEvent.keyboard('a');
  await expect.poll(lastHeight).not.toEqual({ height: 82 });
  const clear = page.getByRole('button', { name: '清空搜索' });
  await clear.click();
  await expect.element(field).toHaveFocus();
  await expect.poll(lastHeight).toEqual({ height: 82 });
  expect(hear('quick-add:cancel')).toHaveLength(0);
  // The field is empty now, so the same button asks to close the window, and so does Escape. That
  // makes two requests.
  await clear.click();
  await userEvent.keyboard('{Escape}');
  expect(hear('quick-add:cancel')).toHaveLength(2);
});

test('keys that an input method uses do not choose rows', async () => {
  const { hear } = await openQuickAdd();
  const compose = (text: string) =>
    cdp().send('Input.imeSetComposition', { text, selectionStart: 2, selectionEnd: 2 });
  await compose('ni');
  // The guard stops these keys at the window, before a component can hear them.
  await userEvent.keyboard('{ArrowDown}{Enter}{Escape}');
  await cdp().send('Input.insertText', { text: '你' });
  expect(hear('quick-add:submit')).toEqual([]);
  expect(hear('quick-add:cancel')).toEqual([]);
  // Right after the word, Enter still belongs to the input method.
  await expect
    .poll(async () => {
      // Pressed again at each poll until one comes after `IME_SETTLE_MS`. A press too many does no
      // harm, as an empty field sends nothing.
      await userEvent.keyboard('{Enter}');
      return hear('quick-add:submit');
    })
    .toMatchObject([{ text: '你' }]);
});

test('the page follows the theme of the main window', async () => {
  // Read at each request, so a later change alters the next answer.
  let mode: 'light' | 'dark' = 'dark';
  await openQuickAdd([], {
    'quick-add:get-theme': () => ({ success: true, mode, resolvedTheme: mode }),
  });
  const isDark = () => document.documentElement.classList.contains('dark');
  await expect.poll(isDark).toBe(true);
  mode = 'light';
  // Browsers fire this event only in other windows, so the test imitates a change made by the main
  // one. It carries no new value; the theme comes from the shell's answer.
  window.dispatchEvent(new StorageEvent('storage', { key: 'nefo-darkmode-v3' }));
  await expect.poll(isDark).toBe(false);
});

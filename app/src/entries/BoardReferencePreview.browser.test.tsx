import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { mouse } from '../../../tests/mouse';
import { StoredBrainDump } from '../../../tests/StoredBrainDump';
import type { Task } from '../records/task/task';
import { BoardReferencePreview } from './BoardReferencePreview';

const PARAGRAPHS = Array.from({ length: 40 }, (_, at) => `Pocket ${at}`).join('\n\n');
const CARD = `What goes into the bags\n\n${PARAGRAPHS}\n\nFirst [the lock](tavrin://task/2)`;
const createdAt = '2026-09-01T08:00:00Z';
const TASKS = [
  { id: 1, text: 'Pack [Bags](tavrin://board/7)', createdAt },
  {
    id: 2,
    text: 'Buy a lock',
    createdAt,
    subtasks: ['Compare', 'Ask Anna', 'Pay'].map((text, at) => ({ id: 21 + at, text, createdAt })),
  },
];

const store = (key: string, records: readonly object[]) =>
  localStorage.setItem(key, JSON.stringify(records));
const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? '[]');

const card = page.getByRole('dialog', { name: 'Board preview' });
const task = page.getByRole('dialog', { name: 'Task preview' });
const link = (name: string) => page.getByRole('link', { name, exact: true });
const button = (name: string) => page.getByRole('button', { name, exact: true });

/** The task list with a link to a card, which leads to another task. */
async function openCard() {
  store('nefo-tasks', TASKS);
  store('nefo-pasteboard', [{ id: 7, type: 'text', title: 'Bags', content: CARD }]);
  await render(
    <>
      <BoardReferencePreview />
      <StoredBrainDump />
    </>,
  );
  await link('Bags').click();
  await expect.element(card).toBeVisible();
}

test('a link opens its card over the page, a link in there its task, and each way back leads to where one was', async () => {
  await openCard();
  await expect.element(button('Close')).toHaveFocus();
  await button('Read more').click();
  await card.getByRole('link', { name: 'Buy a lock' }).first().click();
  await expect.element(task.getByText('Ask Anna')).toBeVisible();
  await expect.element(button('Close')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(card.getByRole('link', { name: 'Buy a lock' }).first()).toHaveFocus();
  await expect.element(card.getByText('Pocket 39')).toBeInViewport();
  await userEvent.keyboard('{Escape}');
  await expect.element(card).not.toBeInTheDocument();
  await expect.element(link('Bags')).toHaveFocus();
});

test('a task in a preview', async () => {
  await openCard();
  await button('Read more').click();
  await card.getByRole('link', { name: 'Buy a lock' }).first().click();
  const centre = (text: string) => {
    const { x, y, width, height } = task.getByText(text).element().getBoundingClientRect();
    return [x + width / 2, y + height / 2] as const;
  };
  await expect.element(task.getByText('Pay')).toBeVisible();
  await expect.element(task.getByRole('list').first()).toBeVisible();
  const [x, y] = centre('Compare');
  await expect
    .poll(() => document.querySelector('[role=dialog] [data-braindump-list]'))
    .not.toBeNull();
  await mouse.press(x, y);
  await mouse.move(x, y + 10);
  await mouse.move(...centre('Pay'));
  await mouse.lift(...centre('Pay'));
  await expect
    .poll(() => read('nefo-tasks')[1].subtasks.map(({ text }: Task) => text))
    .toEqual(['Ask Anna', 'Pay', 'Compare']);

  const step = task.getByRole('textbox', { name: 'Break it down' });
  await step.fill('Half a st');
  await userEvent.keyboard('{Escape}');
  await new Promise((r) => setTimeout(r, 300));
  await expect.element(step).toBeVisible();
  await button('Close').click();
  await expect.element(task).not.toBeInTheDocument();
});

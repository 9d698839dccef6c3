/*
 * Drives link previews in a real browser with clicks, keys and presses at coordinates, and checks
 * dialogs, focus, stored records and floating films. The records are written to localStorage
 * before each test, and the links in the rendered lists then open the previews. These records
 * depend on each other: task 1 leads to cards 7 and 8, card 7 to task 2, and task 3 to the
 * archived task 4. A changed id, title or order therefore affects several tests. The shared
 * locators are looked up anew at each use, so they can be declared before anything is rendered.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { mouse } from '../../../tests/page/mouse';
import { StoredBrainDump } from '../../../tests/page/StoredBrainDump';
import PasteBoard from '../board/PasteBoard';
import { WidgetApp } from '../dashboard/widget/WidgetApp';
import { openSurface } from '../dock/testSurface';
import type { Task } from '../records/task/task';
import { keepWriting } from '../writing/keepWriting';
import { BoardReferencePreview } from './BoardReferencePreview';

// PageTree makes this call for the application's pages. The tests render the previews directly, so
// they make it themselves, once and before the first render.
keepWriting();

/**
 * Pocket 0 to Pocket 39 push the link to task 2 to the far end of a long card. Pocket 39 stands
 * right before that link, so seeing it shows that the scroll position was kept.
 */
const POCKETS = Array.from({ length: 40 }, (_, at) => `Pocket ${at}`).join('\n\n');
/**
 * At 08:00 UTC it is September 1 everywhere from UTC-8 (midnight) to UTC+14 (22:00), so the
 * expected text Sep 1 holds in nearly every time zone.
 */
const createdAt = '2026-09-01T08:00:00Z';
const CARDS = [
  {
    id: 7,
    type: 'text',
    title: 'Bags',
    content: `What goes in\n\n${POCKETS}\n\nBut first [the lock](tavrin://task/2)`,
  },
  {
    id: 8,
    type: 'text',
    title: 'Film',
    content: 'https://www.youtube.com/watch?v=tavrin-0001',
    metadata: { title: 'How to pack', isFetched: true },
  },
];
/**
 * The order matters, since readSteps takes the second task by its index. The steps of that task
 * get the ids 21, 22 and 23.
 */
const TASKS = [
  { id: 1, text: 'Pack [Bags](tavrin://board/7) as in [Film](tavrin://board/8)', createdAt },
  {
    id: 2,
    text: 'Buy a lock',
    createdAt,
    subtasks: ['Compare', 'Ask Anna', 'Pay'].map((text, at) => ({ id: 21 + at, text, createdAt })),
  },
  { id: 3, text: 'After [the tickets](tavrin://task/4)', createdAt },
];
/**
 * Task 3 calls this one "the tickets", but the tests look for a link named Book the train: a link
 * is shown with the title of its record.
 */
const PAST = [{ id: 4, text: 'Book the train', done: true, completedAt: createdAt, createdAt }];

const store = (key: string, records: readonly object[]) =>
  localStorage.setItem(key, JSON.stringify(records));
/**
 * Reads the stored order, not the one on the screen, so the sorting test also proves that the
 * change was saved. If the second task is missing, this throws instead of returning an empty list.
 */
const readSteps = () =>
  JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]')[1].subtasks.map(({ text }: Task) => text);

const card = page.getByRole('dialog', { name: 'Board preview' });
const task = page.getByRole('dialog', { name: 'Task preview' });
/**
 * Without an exact match, a name such as Bags would also find the link "View details: Pack Bags as
 * in Film".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const link = (name: string) => page.getByRole('link', { name, exact: true });
/**
 * The loose name also matches "View details: Buy a lock", and a click on a locator with several
 * matches fails, hence the first one.
 */
const lock = card.getByRole('link', { name: 'Buy a lock' }).first();
/**
 * Copies the matches into an array, so that a result taken earlier can be compared with a later
 * one.
 */
const films = () => [...document.querySelectorAll('[data-edge-floating-media]')];

// Earlier tests sort, delete and restore these records, so all three lists are written again
// before anything renders.
beforeEach(() => {
  store('nefo-tasks', TASKS);
  store('nefo-archived-tasks', PAST);
  store('nefo-pasteboard', CARDS);
});

const openList = () =>
  render(
    <>
      <BoardReferencePreview />
      <StoredBrainDump />
    </>,
  );

test('a link opens a card over the page, a link in it opens a task, going back returns to that link, and Escape closes both', async () => {
  await openList();
  await link('Bags').click();
  await expect.element(button('Close')).toHaveFocus();
  // The first preview has nothing to go back to, so the button must be missing, not just disabled.
  expect(button('Previous preview').query()).toBeNull();
  await button('Read more').click();
  await lock.click();
  await expect.element(task.getByText('Ask Anna')).toBeVisible();
  await expect.element(button('Close')).toHaveFocus();
  await button('Previous preview').click();
  await expect.element(lock).toHaveFocus();
  await expect.element(card.getByText('Pocket 39')).toBeInViewport();

  // Going back has put the focus on the link, so Enter alone opens the task again. Escape then
  // closes the whole stack instead of going back one step.
  await userEvent.keyboard('{Enter}');
  await expect.element(task).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => document.querySelector('.board-reference-overlay')).toBeNull();
  await expect.element(link('Bags')).toHaveFocus();
});

test('the steps of a task can be sorted in its preview, and a half-written step is kept', async () => {
  await openList();
  const open = async () => {
    await link('Bags').click();
    await card.getByRole('link', { name: 'View details: Buy a lock' }).click();
    await expect.element(task.getByText('Pay')).toBeVisible();
  };
  await open();
  await expect.element(task.getByRole('heading', { name: 'Related' })).toBeVisible();
  await expect.element(task.getByText('Sep 1')).toBeVisible();

  // Gives the middle of a text's box in window coordinates: a box at x 100 with a width of 60
  // gives 130. It measures at each call, because rows may move during a drag.
  const centre = (text: string) => {
    const { x, y, width, height } = task.getByText(text).element().getBoundingClientRect();
    return [x + width / 2, y + height / 2] as const;
  };
  // Visible steps do not yet prove that the list is there, so the drag waits for this element.
  await expect.poll(() => task.element().querySelector('[data-braindump-list]')).not.toBeNull();
  const [x, y] = centre('Compare');
  await mouse.press(x, y);
  // A first move of 10 pixels begins the drag, apart from the move that chooses the new place.
  await mouse.move(x, y + 10);
  await mouse.move(...centre('Pay'));
  await mouse.lift(...centre('Pay'));
  await expect.poll(readSteps).toEqual(['Ask Anna', 'Pay', 'Compare']);

  const step = task.getByRole('textbox', { name: 'Break it down' });
  await step.click();
  // In this syntax a doubled bracket types a single one, so the field receives [[Bags. Tab then
  // changes the tab of the suggestions instead of leaving the field.
  await userEvent.keyboard('[[[[Bags{Tab}');
  await expect
    .element(page.getByRole('tab', { name: 'BrainDump' }))
    .toHaveAttribute('aria-selected', 'true');
  await userEvent.keyboard('{Escape}');
  await step.fill('Try the k');
  // Escape only ends the editing of the text. It closes neither the preview nor anything below it.
  const leave = vi.fn((event: KeyboardEvent) => event.defaultPrevented);
  // A key event that bubbles reaches the window last, so the listener sees whether a handler on
  // the way has prevented the default. It hears one key only.
  window.addEventListener('keydown', leave, { once: true });
  await userEvent.keyboard('{Escape}');
  expect(leave).toHaveReturnedWith(true);
  await expect.element(step).toHaveTextContent('Try the k');
  await button('Close').click();
  await expect.element(task).not.toBeInTheDocument();
  await open();
  await expect.element(step).toHaveTextContent('Try the k');
});

test('a card that is deleted in its preview can be brought back there', async () => {
  await openList();
  await link('Bags').click();
  await button('More').click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  // The exact match keeps the dialog's title, Delete Item, from being found as well.
  await page
    .getByRole('dialog', { name: 'Delete Item' })
    .getByText('Delete', { exact: true })
    .click();
  await expect.element(card).toHaveTextContent(/not available/);
  await button('Undo').click();
  await expect.element(card.getByText('What goes in')).toBeVisible();
});

test('the preview of an archived task says so, and keeps the Tab key inside until a press beside it', async () => {
  await openList();
  await page.getByRole('link', { name: /Book the train/ }).click();
  await expect.element(task.getByRole('heading', { name: 'Archived' })).toBeVisible();
  await expect.element(task.getByText('Book the train', { exact: true })).toBeVisible();
  // The focus starts on Close. Shift and Tab must wrap to another element inside the dialog, and
  // Tab must wrap forward to Close again.
  await userEvent.tab({ shift: true });
  await expect.element(button('Close')).not.toHaveFocus();
  expect(task.element()).toContainElement(document.activeElement as HTMLElement);
  await userEvent.tab();
  await expect.element(button('Close')).toHaveFocus();
  await task.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Do it again' }).click();
  await expect.element(task.getByRole('heading', { name: 'Archived' })).not.toBeInTheDocument();
  await expect.element(task.getByRole('textbox', { name: 'Break it down' })).toBeVisible();
  // A point 3 pixels from the left edge lies beside the dialog.
  await mouse.press(3, 300);
  await mouse.lift(3, 300);
  await expect.element(task).not.toBeInTheDocument();
});

test.each<[string, 'Do it again' | 'Delete']>([
  ['is done again', 'Do it again'],
  ['is deleted', 'Delete'],
])(
  'whoever writes a step in a preview while its task %s goes on with a new task',
  async (_what, action) => {
    await openList();
    await page.getByRole('link', { name: /Book the train/ }).click();
    await task.getByText('Book the train', { exact: true }).dblClick();
    await task.getByRole('textbox', { name: 'Break it down' }).click();
    await userEvent.keyboard('Ask ');
    await task.getByRole('button', { name: 'More' }).click();
    await page.getByRole('menuitem', { name: action }).click();
    // Nothing is clicked before these letters, so they land wherever the focus went when the task
    // left the preview. That must be the field for new thoughts.
    await userEvent.keyboard('Anna');
    await expect
      .element(page.getByRole('textbox', { name: 'Capture a thought' }))
      .toHaveTextContent('Anna');
    await expect.element(task).not.toBeInTheDocument();
  },
);

test('a film that floats out of a preview plays on after it is closed, and leads back to it', async () => {
  await openList();
  // A board in a widget keeps its floating player in the same place as a preview does.
  await render(<PasteBoard isWidgetMode playSound={vi.fn() as never} />);
  await link('Bags').first().click();
  await card.getByRole('link', { name: 'Film', exact: true }).click();
  await card.getByRole('button', { name: 'Mini Player' }).click();
  await expect.poll(films).toHaveLength(1);
  const floating = films();
  await button('Close').click();
  await expect.element(card).not.toBeInTheDocument();
  expect(films()).toEqual(floating);
  await button('Back to List').click();
  await expect.element(card.getByText('How to pack')).toBeVisible();
  // All previews were closed when the film led back, so its card opens as a first preview. Further
  // below, Bags is open at that moment, and going back leads there.
  expect(button('Previous preview').query()).toBeNull();

  await card.getByRole('button', { name: 'Mini Player' }).click();
  await expect.poll(films).toHaveLength(1);
  const again = films();
  await button('Close').click();
  await expect.element(card).not.toBeInTheDocument();
  // The film lies above the link, so the click goes to the element directly.
  (link('Bags').first().element() as HTMLElement).click();
  await expect.element(card.getByText('What goes in')).toBeVisible();
  expect(films()).toEqual(again);
  await button('Back to List').click();
  await expect.element(card.getByText('How to pack')).toBeVisible();
  await button('Previous preview').click();
  await expect.element(card.getByText('What goes in')).toBeVisible();
  expect(films()).toEqual([]);
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => document.querySelector('.board-reference-overlay')).toBeNull();
});

test('in the dock, a film that floats out of a preview plays on while another module opens one, and leads back there', async () => {
  const { show } = await openSurface('panel', { panelPhase: 'open', active: 'brainDump' });
  await render(<BoardReferencePreview />);
  await link('Film').click();
  await card.getByRole('button', { name: 'Mini Player' }).click();
  await expect.poll(films).toHaveLength(1);
  const [floating] = films();

  show({ active: 'board' });
  await link('View details: Pack Bags as in Film').first().click();
  await expect.element(task).toBeVisible();
  // Compares the element itself: a player that was built anew would have lost its position in the
  // film.
  expect(films()[0]).toBe(floating);

  await button('Back to List').click();
  await expect.element(card.getByText('How to pack')).toBeVisible();
  expect(films()).toEqual([]);
});

test('in a widget a preview covers only its module, and stays open while another module is shown', async () => {
  const { href } = location;
  // The tests share one address, so the former one is put back even if this test fails.
  onTestFinished(() => history.replaceState(null, '', href));
  history.replaceState(null, '', '?type=brainDump');
  await render(
    <>
      <BoardReferencePreview />
      <WidgetApp />
    </>,
  );
  await link('Bags').click();
  await expect.element(button('Close')).toHaveFocus();
  const stage = document.querySelector('.widget-stage') as HTMLElement;
  await expect.poll(() => stage.inert).toBe(true);

  const place = document.querySelector('[data-reference-scope]') as HTMLElement;
  // Stands in for a change of module. The preview must disappear and release the stage, then
  // return without another click once the scope matches again.
  place.dataset.referenceScope = 'calendar';
  await expect.element(card).not.toBeInTheDocument();
  await expect.poll(() => stage.inert).toBe(false);
  place.dataset.referenceScope = 'brainDump';
  await expect.element(card.getByText('What goes in')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(link('Bags')).toHaveFocus();
});

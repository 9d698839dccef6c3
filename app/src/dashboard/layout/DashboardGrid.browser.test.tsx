/*
 * Tests the grid, the layout toolbar and the maximised module together in a real browser, with the
 * real layout hook and local storage. `Dashboard` connects them, and most tests call `edit` first,
 * act with mouse or keyboard, and then read the stored layout. The spy `rendered` shows whether an
 * action has rendered the contents of modules, which moving and resizing cards must not do.
 */
import { useCallback, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { mouse } from '../../../../tests/page/mouse';
import { openSecondWindow } from '../../../../tests/page/secondWindow';
import { DEFAULT_LAYOUT } from '../../records/layout/defaultLayout';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';
import type { PlaySound } from '../../services/useSound';
import { DashboardGrid } from './DashboardGrid';
import LayoutToolbar from './LayoutToolbar';
import { MaximizedModule } from './MaximizedModule';
import { useDashboardLayout } from './useDashboardLayout';
import { useMaximizedModule } from './useMaximizedModule';

const playSound: PlaySound = Object.assign(() => undefined, { stopAll() {} });
/**
 * Called on each render of a module's contents. Tests clear it after the first render and then
 * expect no calls.
 */
const rendered = vi.fn<(id: ModuleId) => void>();
const saveScheme = vi.fn();

/**
 * Has just what the tests need: a title that maximises, a draggable task that must not be taken
 * for a card, and a text field in the calendar to write in.
 */
function Module({ id, toggle }: { id: ModuleId; toggle: (id: ModuleId) => void }) {
  rendered(id);
  return (
    <>
      <button type="button" className="module-title-toggle" onClick={() => toggle(id)}>
        {id}
      </button>
      <p draggable>Task</p>
      {id === 'calendar' && <input aria-label="New event" />}
    </>
  );
}

function Dashboard({ changedSchemeName = null }: { changedSchemeName?: string | null }) {
  const dashboard = useDashboardLayout({ playSound });
  const { maximizedId, windowRef, toggleModuleMaximize } = useMaximizedModule();
  // Changing this renders `Dashboard` again without touching the layout or the maximised module.
  const [ticks, tick] = useState(0);
  // Has to stay the same function between renders. Otherwise the grid would create all module
  // elements anew, and each tick would render every module.
  const renderModule = useCallback(
    (id: ModuleId) => <Module id={id} toggle={toggleModuleMaximize} />,
    [toggleModuleMaximize],
  );
  return (
    <main className="mx-auto max-w-4xl">
      <button type="button" onClick={() => dashboard.setIsLayoutEditing(true)}>
        Edit
      </button>
      <button type="button" onClick={dashboard.resetLayout}>
        Reset
      </button>
      <button type="button" onClick={() => tick(ticks + 1)}>
        Ticked {ticks}
      </button>
      <DashboardGrid
        {...dashboard}
        playSound={playSound}
        maximizedId={maximizedId}
        renderModule={renderModule}
        isZen={false}
      />
      <MaximizedModule
        maximizedId={maximizedId}
        windowRef={windowRef}
        renderModule={renderModule}
      />
      {dashboard.isLayoutEditing && (
        <LayoutToolbar
          {...dashboard}
          playSound={playSound}
          isSchemeManagerOpen={false}
          setIsSchemeManagerOpen={() => {}}
          changedSchemeName={changedSchemeName}
          syncActiveScheme={() => {}}
          onSaveScheme={saveScheme}
        />
      )}
    </main>
  );
}

const button = (name: string) => page.getByRole('button', { name, exact: true });
const card = (id: ModuleId) => document.querySelector(`[data-dashboard-card=${id}]`) as HTMLElement;
const cardOf = (id: ModuleId) => page.elementLocator(card(id));
/**
 * Undefined if nothing is stored yet or the card isn't in the stored layout.
 */
const stored = (id: ModuleId) => {
  const layout: Layout = JSON.parse(localStorage.getItem('nefo-layout') ?? '[]');
  return layout.find((item) => item.id === id);
};
const sizeOf = (id: ModuleId) => `${stored(id)?.colSpan} × ${stored(id)?.rowSpan}`;

/**
 * The grid shrinks to 95% when editing starts, so positions measured before the animations end
 * would be wrong for the mouse. The resize handle is awaited first because the edit controls may
 * not be there at once.
 */
async function edit() {
  await render(<Dashboard />);
  await button('Edit').click();
  await expect.element(page.getByTitle('Drag to resize').first()).toBeInTheDocument();
  await Promise.all(document.getAnimations().map(({ finished }) => finished));
}

beforeEach(() => page.viewport(1280, 900));

test('dragging a corner resizes a card, with one undo, and leaving the window cancels it', async () => {
  await edit();
  rendered.mockClear();
  const { right, bottom, width } = card('timer').getBoundingClientRect();
  // Presses 10 pixels inside the corner to hit the handle. The card is two columns wide, so half
  // its width further right asks for a third column. The size is already stored while the button
  // is still down.
  const pull = async () => {
    await mouse.press(right - 10, bottom - 10);
    await mouse.move(right + width / 2, bottom + 50);
    await expect.poll(() => sizeOf('timer')).toBe('3 × 11');
  };

  await pull();
  await expect.element(cardOf('timer').getByText('3 × 11')).toBeVisible();
  // Losing the window restores the old size. Lifting the button afterwards must not store the
  // resize after all, so there is still nothing to undo.
  window.dispatchEvent(new Event('blur'));
  await expect.poll(() => sizeOf('timer')).toBe('2 × 9');
  await mouse.lift(right, bottom);
  await expect.element(button('Undo')).toBeDisabled();

  await pull();
  await mouse.lift(right + width / 2, bottom + 50);
  expect(sizeOf('timer')).toBe('3 × 11');
  // One undo goes all the way from 3 × 11 back to 2 × 9, and none is left, so the sizes passed
  // through during the drag are no steps of their own.
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(sizeOf('timer')).toBe('2 × 9');
  await expect.element(button('Undo')).toBeDisabled();
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}');
  expect(sizeOf('timer')).toBe('3 × 11');
  // Covers both pulls, the cancel, the undo and the redo.
  expect(rendered).not.toHaveBeenCalled();
});

test('a dragged card swaps places with the one below it, unless the drag is cancelled', async () => {
  await edit();
  await userEvent.dragAndDrop(card('timer'), card('calendar'));
  // The two cards trade their order values, 0 and 3; cards between them don't shift.
  await expect.poll(() => [stored('timer')?.order, stored('calendar')?.order]).toEqual([3, 0]);
  await button('Undo').click();
  expect([stored('timer')?.order, stored('calendar')?.order]).toEqual([0, 3]);

  // React listens at its root, so the events have to bubble to reach the handlers.
  const drag = (id: ModuleId, type: string) =>
    card(id).dispatchEvent(
      new DragEvent(type, { bubbles: true, dataTransfer: new DataTransfer() }),
    );
  drag('timer', 'dragstart');
  drag('calendar', 'dragenter');
  // Waits until the target is marked, which proves that the drag had begun before it is cancelled.
  await expect.poll(() => card('calendar').className).toContain('ring-success');
  // A drag that is cancelled by Escape ends with these events.
  drag('calendar', 'dragleave');
  drag('timer', 'dragend');
  await expect.poll(() => card('calendar').className).not.toContain('ring-success');
  expect(stored('timer')?.order).toBe(0);
});

test('dragging a task to another card moves no card', async () => {
  await render(<Dashboard />);
  const layout = localStorage.getItem('nefo-layout');
  // Listens before the drag starts, since the event may come before `dragAndDrop` resolves.
  // Without waiting for it, the comparison could run before a wrong move is stored.
  const ended = new Promise((resolve) => addEventListener('dragend', resolve, { once: true }));
  await userEvent.dragAndDrop(cardOf('brainDump').getByText('Task'), card('timer'));
  await ended;
  // Also holds if nothing was stored before: both reads then give null.
  expect(localStorage.getItem('nefo-layout')).toBe(layout);
});

test('the layout can be edited by keyboard, and the focus stays on the pressed button', async () => {
  await edit();
  (cardOf('brainDump').getByTitle('Drag to resize').element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowDown}{ArrowLeft}');
  expect(sizeOf('brainDump')).toBe('3 × 13');
  // A press without a drag steps to another size instead of resizing.
  await cardOf('brainDump').getByTitle('Drag to resize').click();
  expect(sizeOf('brainDump')).toBe('4 × 9');

  // Below Tailwind's `md` width of 768 pixels, where the grid has two columns.
  await page.viewport(600, 900);
  const down = cardOf('timer').getByTitle('Move down');
  (down.element() as HTMLElement).focus();
  // The second Enter works only if the button keeps the focus while its card changes place. The
  // order goes from 0 to 1 to 2.
  await userEvent.keyboard('{Enter}{Enter}');
  expect(stored('timer')?.order).toBe(2);
  await expect.element(down).toHaveFocus();

  await userEvent.keyboard('{Control>}s{/Control}');
  expect(saveScheme).toHaveBeenCalledOnce();
  // Takes back one of the two moves, so the order is 1 again and not 0.
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(stored('timer')?.order).toBe(1);
});

test('a phone shows all tools for the layout at once', async () => {
  await page.viewport(390, 800);
  await render(<Dashboard changedSchemeName="Mine" />);
  await button('Edit').click();
  for (const name of ['Undo', 'Saved Layouts', 'Sync', 'Save', 'Done']) {
    // Slightly less than 1, so that a fraction of a pixel at the edge does not fail the test.
    await expect.element(button(name)).toBeInViewport({ ratio: 0.99 });
  }
});

test('twenty edits can be undone, and redone until the next edit', async () => {
  await edit();
  (cardOf('timer').getByTitle('Visible in Zen Mode').element() as HTMLElement).focus();
  // The card starts visible in zen mode, so 25 presses leave it off. Of the 25 undos only 20 have
  // an effect, which leads back to the state after 5 presses: off again. With no limit it would be
  // on.
  await userEvent.keyboard('{Enter}'.repeat(25));
  await userEvent.keyboard(`{Control>}${'z'.repeat(25)}{/Control}`);
  expect(stored('timer')?.zenVisible).toBe(false);
  // One redo gives the state after 6 presses, which is on.
  await userEvent.keyboard('{Control>}y{/Control}');
  expect(stored('timer')?.zenVisible).toBe(true);
  await expect.element(button('Redo')).toBeEnabled();
  // The button still has the focus, so this is a new edit, and it drops the steps that could be
  // redone.
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Redo')).toBeDisabled();
});

test('a changed card is newer than its copies on other devices, even after an undo', async () => {
  const updatedAt = '2026-09-18T08:00:00.000Z';
  const layout = DEFAULT_LAYOUT.map((card) => ({ ...card, updatedAt }));
  localStorage.setItem('nefo-layout', JSON.stringify(layout));
  // The timer is the card that changes; the cycle card shows whether untouched cards keep their
  // stamp.
  const stamps = () => [stored('timer')?.updatedAt, stored('cycle')?.updatedAt];
  await edit();
  await cardOf('timer').getByTitle('Hide module').click();
  // Comparing with the current time to the millisecond works only because the tests' clock stands
  // still.
  expect(stamps()).toEqual([new Date().toISOString(), updatedAt]);
  vi.setSystemTime(Date.now() + 1000);
  await button('Undo').click();
  // The undo brings back the old visibility but not the old stamp, or a copy on another device
  // would count as newer. The untouched card keeps its stamp here too.
  expect(stamps()).toEqual([new Date().toISOString(), updatedAt]);
  await button('Restore Default Layout').click();
  // Restoring the default also stamps the card that had not been edited.
  expect(stamps()[1]).toBe(new Date().toISOString());
  // A change is newer even if this device's clock is behind.
  vi.setSystemTime(Date.now() - 3_600_000);
  const [before = ''] = stamps();
  await cardOf('timer').getByTitle('Hide module').click();
  // ISO strings in UTC with the same length sort by time, so comparing the text is enough.
  expect((stamps()[0] ?? '') > before).toBe(true);
});

test('a hidden card is visible only while editing, which an empty dashboard offers', async () => {
  // With a single card in the layout, hiding it leaves the dashboard empty.
  localStorage.setItem(
    'nefo-layout',
    '[{"id":"timer","colSpan":2,"rowSpan":9,"order":0,"visible":true}]',
  );
  await edit();
  await cardOf('timer').getByTitle('Hide module').click();
  await expect.element(cardOf('timer').getByText('Hidden', { exact: true })).toBeVisible();
  await button('Done').click();
  // The card is gone from the page, not just invisible, once editing ends.
  expect(card('timer')).toBeNull();

  await button('Enter Edit Mode').click();
  await cardOf('timer').getByTitle('Show module').click();
  await button('Done').click();
  await expect.element(button('timer')).toBeVisible();
});

test('another window changes the layout as soon as the user has finished writing here', async () => {
  await render(<Dashboard />);
  const other = openSecondWindow().localStorage;
  // Each call writes the whole default layout, so cards hidden by an earlier call and not named
  // again become visible.
  const hide = (...hidden: ModuleId[]) => {
    const layout = DEFAULT_LAYOUT.map((item) => ({ ...item, visible: !hidden.includes(item.id) }));
    other.setItem('nefo-layout', JSON.stringify(layout));
  };
  const event = page.getByLabelText('New event');
  await event.click();
  await userEvent.keyboard('Call');
  // Hides the very card that holds the focused field. Applied at once, this would remove the field
  // in the middle of a word.
  hide('calendar', 'timer');
  await expect.poll(() => stored('calendar')?.visible).toBe(false);
  // The storage event comes later than the stored text.
  await new Promise((resolve) => setTimeout(resolve, 50));
  await userEvent.keyboard(' Mina');
  await expect.element(event).toHaveValue('Call Mina');
  expect(card('timer')).not.toBeNull();

  // Leaving the field ends the wait, and both hidden cards go.
  await userEvent.keyboard('{Tab}');
  await expect.poll(() => card('calendar')).toBeNull();
  expect(card('timer')).toBeNull();

  // A command of this window doesn't wait, even if it comes in mid-sentence.
  hide('timer');
  // The calendar has to come back before it can be clicked, so this also waits until the other
  // window's layout is applied here.
  await event.click();
  // Called on the element, because a real press would move the focus out of the field and so end
  // the writing before the reset.
  (button('Reset').element() as HTMLElement).click();
  await expect.element(button('timer')).toBeVisible();
  await expect.element(event).toHaveFocus();
});

test('a maximised module is the only one that can be used, and returns to its card', async () => {
  await render(<Dashboard />);
  rendered.mockClear();
  // Renders the dashboard again, which must leave the modules alone.
  await button('Ticked 0').click();
  await expect.element(button('Ticked 1')).toBeVisible();
  expect(rendered).not.toHaveBeenCalled();

  await button('calendar').click();
  await expect.element(button('calendar')).toHaveFocus();
  // `closest` accepts the card itself or an element around it, so the test does not depend on
  // which of them is inert.
  await expect.poll(() => card('timer').closest('[inert]')).not.toBeNull();
  await button('calendar').click();
  await expect.element(button('timer')).toBeVisible();
  // The focus ends on the title inside the card, so keyboard users go on where they were.
  await expect.element(cardOf('calendar').getByRole('button')).toHaveFocus();
});

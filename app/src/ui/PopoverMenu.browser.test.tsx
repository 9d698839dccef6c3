/*
 * Runs the menu in a real browser inside a small card with an opener, a button after it and a
 * confirmation dialog. The tests follow the focus through each way of closing: Escape, Tab,
 * choosing an item and pressing elsewhere. The card holds the open state, as the menu only asks to
 * be closed.
 */
import axe from 'axe-core';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { ConfirmDialog } from './ConfirmDialog';
import { PopoverMenu } from './PopoverMenu';

/**
 * Shared by all tests, but only one of them chooses Copy, so its count of one holds.
 */
const copy = vi.fn();

function Card() {
  const [open, setOpen] = useState(false);
  const [asking, ask] = useState(false);
  return (
    <>
      <button
        type="button"
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        More
      </button>
      <button type="button">Next</button>
      <PopoverMenu
        open={open}
        x={5000}
        y={5000}
        label="More"
        onClose={() => setOpen(false)}
        items={[
          { id: 'move', label: 'Move', disabled: true, onSelect: () => {} },
          { id: 'copy', label: 'Copy', onSelect: copy },
          { id: 'delete', label: 'Delete', danger: true, onSelect: () => ask(true) },
        ]}
      />
      <ConfirmDialog
        isOpen={asking}
        title="Delete"
        message="For good?"
        onCancel={() => ask(false)}
        onConfirm={() => ask(false)}
      />
    </>
  );
}

const more = page.getByRole('button', { name: 'More' });
const next = page.getByRole('button', { name: 'Next' });
const menu = page.getByRole('menu');
const item = (name: string) => page.getByRole('menuitem', { name });

test('the arrow keys go round, and closing returns the focus to the opener', async () => {
  await render(<Card />);
  await more.click();
  await expect.element(item('Copy')).toHaveFocus();
  await expect.element(more).toHaveAttribute('aria-controls', menu.element().id);
  // Waits for the opening transition to end, as its scale and opacity would distort the checks
  // below.
  await expect.element(menu).toHaveStyle({ opacity: '1', scale: 'none' });
  expect((await axe.run(menu.element())).violations).toEqual([]);
  const box = menu.element().getBoundingClientRect();
  // The menu was asked to open at 5000, far outside, and is moved back to 8 px from both edges.
  expect(window.innerWidth - box.right).toBeCloseTo(8);
  expect(window.innerHeight - box.bottom).toBeCloseTo(8);

  // Move is disabled, so the ring consists of Copy and Delete, and going up from Copy wraps round
  // to Delete.
  for (const [key, name] of [
    ['ArrowUp', 'Delete'],
    ['ArrowDown', 'Copy'],
    ['End', 'Delete'],
    ['Home', 'Copy'],
  ] as const) {
    await userEvent.keyboard(`{${key}}`);
    await expect.element(item(name)).toHaveFocus();
  }
  // Escape must not also close the view around the menu, which checks `defaultPrevented`.
  const leaveView = vi.fn(({ defaultPrevented }: Event) => !defaultPrevented);
  window.addEventListener('keydown', leaveView, { once: true });
  await userEvent.keyboard('{Escape}');
  // Holds if the event never reaches the window and also if it arrives with its default prevented.
  expect(leaveView).not.toHaveReturnedWith(true);
  await expect.element(more).toHaveFocus();
  await expect.element(more).toHaveAttribute('aria-expanded', 'false');
  await expect.element(more).not.toHaveAttribute('aria-controls');

  // Enter opens the menu again. Tab then closes it and goes on from the opener, so it lands on
  // Next.
  await userEvent.keyboard('{Enter}{Tab}');
  await expect.element(next).toHaveFocus();
  await expect.element(menu).not.toBeInTheDocument();
});

test('an item runs once, and after its dialog the focus returns to the opener', async () => {
  await render(<Card />);
  await more.click();
  await item('Copy').click();
  expect(copy).toHaveBeenCalledOnce();

  await more.click();
  await item('Delete').click();
  // The opener had the focus again before the dialog opened, so the dialog can return it there.
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect.element(more).toHaveFocus();
});

test('a press elsewhere and a second press on the opener close the menu', async () => {
  await render(<Card />);
  // Next is closed by the press itself. On the opener the press is ignored, and its click closes
  // the menu.
  for (const outside of [next, more]) {
    await more.click();
    await expect.element(menu).toBeVisible();
    await outside.click();
    await expect.element(menu).not.toBeInTheDocument();
  }
});

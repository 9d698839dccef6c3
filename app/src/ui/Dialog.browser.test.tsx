/*
 * Checks in a real browser how dialogs handle keys, presses and focus, alone, above each other and
 * next to a toast. The main scene is a row whose rename dialog doesn't close when asked to, but
 * opens a second dialog with a question. Several checks wait for the result, as dialogs open and
 * close with a transition.
 */
import axe from 'axe-core';
import { type KeyboardEvent, StrictMode, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { ConfirmDialog } from './ConfirmDialog';
import { Dialog } from './Dialog';
import { Toast } from './Toast';

/** A row that opens when it is pressed. In it, a dialog that asks a question before it closes. */
function Row({ onOpen }: { onOpen: () => void }) {
  // The two flags are separate, so both dialogs can be open at once, with the question above the
  // name.
  const [renaming, rename] = useState(false);
  const [asking, ask] = useState(false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only records which events reach it.
    <div onClick={onOpen} onKeyDown={onOpen}>
      <button type="button" onClick={() => rename(true)}>
        Rename
      </button>
      <Dialog isOpen={renaming} onClose={() => ask(true)} aria-label="New name">
        <input aria-label="Name" />
        <button type="button">Save</button>
      </Dialog>
      <ConfirmDialog
        isOpen={asking}
        title="Throw the name away?"
        message="It is not saved."
        isDanger
        onCancel={() => ask(false)}
        onConfirm={() => {
          // Both dialogs close in the same update, so the focus has to get past the rename dialog,
          // back to the button that opened it.
          ask(false);
          rename(false);
        }}
      />
    </div>
  );
}

const button = (name: string) => page.getByRole('button', { name });
const dialog = (name: string | RegExp) => page.getByRole('dialog', { name });
/**
 * Matches the titles of both confirm dialogs used here, "Throw the name away?" and "Delete".
 */
const question = dialog(/Throw|Delete/);

test('keys that a field or an input method uses, and selecting text, do not close a dialog', async () => {
  const close = vi.fn();
  // Stands for a list of suggestions that uses Escape itself. The dialog listens on the body,
  // after React's handlers, and sees that the default was prevented.
  const suggestions = vi.fn((event: KeyboardEvent) => event.preventDefault());
  await render(
    <Dialog isOpen onClose={close} aria-label="New name">
      <input aria-label="Name" onKeyDown={suggestions} />
    </Dialog>,
    { wrapper: StrictMode },
  );
  const name = page.getByRole('textbox', { name: 'Name' });
  await name.click();
  await userEvent.keyboard('{Escape}');
  expect(suggestions).toHaveBeenCalledOnce();

  suggestions.mockReset();
  // Without `cancelable`, `preventDefault` has no effect on this event, so `isComposing` alone
  // must keep the dialog open.
  const composing = { key: 'Escape', isComposing: true, bubbles: true };
  name.element().dispatchEvent(new window.KeyboardEvent('keydown', composing));
  const backdrop = dialog('New name').element().parentElement as HTMLElement;
  // Imitates a drag that selects text: the press begins in the field, but the click arrives at the
  // backdrop.
  name.element().dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  backdrop.click();
  expect(close).not.toHaveBeenCalled();

  // This press begins on the backdrop too, near its corner and outside the centred panel, so it
  // closes the dialog.
  await userEvent.click(backdrop, { position: { x: 5, y: 5 } });
  expect(close).toHaveBeenCalledOnce();
});

test('the focus stays in the newest dialog, and returns to the opener at the end', async () => {
  const openRow = vi.fn();
  await render(<Row onOpen={openRow} />, { wrapper: StrictMode });
  await userEvent.tab();
  await userEvent.keyboard('{Enter}');
  await expect.element(dialog('New name')).toHaveFocus();
  // Opening the dialog sent a key and a click through the row. They are forgotten here, so that
  // only later events count.
  openRow.mockClear();

  const reached = new Set<string | null>();
  // Five presses are more than the two controls in the dialog, so the focus would have left it if
  // it could.
  for (let press = 0; press < 5; press++) {
    await userEvent.tab();
    reached.add(document.activeElement?.ariaLabel ?? document.activeElement?.textContent ?? null);
  }
  expect(reached).not.toContain('Rename');
  expect(reached).toContain('Name');

  // Escape asks the rename dialog to close, which opens the question. The next Escape must close
  // only the question, as the dialog below is inert.
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Cancel')).toHaveFocus();
  await expect.element(question).toHaveAccessibleDescription('It is not saved.');
  await userEvent.keyboard('{Escape}');
  await expect.element(question).not.toBeInTheDocument();
  await expect.element(dialog('New name')).toBeVisible();

  await userEvent.keyboard('{Escape}');
  await button('Confirm').click();
  await expect.element(button('Rename')).toHaveFocus();
  await expect.element(dialog('New name')).not.toBeInTheDocument();
  // The row is the React parent of both dialogs, so a click or key that bubbled out of them would
  // be counted here.
  expect(openRow).not.toHaveBeenCalled();
});

test('dialogs that follow each other quickly get the focus, and the first opener gets it back', async () => {
  // Hides the imported `page` inside this test, while `button` and `dialog` go on using the
  // import. The keys keep each dialog the same component from one render to the next.
  const page = (open: string) => (
    <>
      <button type="button">Save layout</button>
      {['Name', 'Replace'].map((label) => (
        <Dialog key={label} isOpen={open === label} onClose={() => {}} aria-label={label}>
          {label === 'Name' && <input autoFocus />}
        </Dialog>
      ))}
    </>
  );
  const { rerender } = await render(page(''));
  await button('Save layout').click();
  await rerender(page('Name'));
  // Closes and reopens the dialog at once. If its field is still in the page, `autoFocus` doesn't
  // act again, and the dialog must restore the focus itself.
  await rerender(page(''));
  await rerender(page('Name'));
  await expect.element(dialog('Name').getByRole('textbox')).toHaveFocus();
  // One dialog closes in the same render in which the other opens. The opener to return to is
  // still the button, not the field of the first dialog.
  await rerender(page('Replace'));
  await expect.element(dialog('Replace')).toHaveFocus();
  await rerender(page(''));
  await expect.element(button('Save layout')).toHaveFocus();
});

test('the undo in a toast works while a dialog is open', async () => {
  const undo = vi.fn();
  await render(
    <>
      <Dialog isOpen onClose={() => {}} aria-label="Trash">
        Three cards
      </Dialog>
      <Toast message="Deleted" onUndo={undo} onClose={() => {}} />
    </>,
  );
  // The toast lies outside the dialog, so this fails if the open dialog blocks presses on the rest
  // of the page.
  await button('Undo').click();
  expect(undo).toHaveBeenCalledOnce();
});

test('an open dialog has a name and readable colours', async () => {
  await render(
    <ConfirmDialog
      isOpen
      title="Delete"
      message="For good?"
      onCancel={() => {}}
      onConfirm={() => {}}
    />,
  );
  // Waits for the fade to end, because half-transparent text would distort the contrast that axe
  // measures.
  await expect.element(question).toHaveStyle({ opacity: '1' });
  const { violations } = await axe.run(question.element());
  expect(violations).toEqual([]);
});

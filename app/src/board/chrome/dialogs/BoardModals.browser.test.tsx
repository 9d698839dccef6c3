/*
 * Checks in a real browser what the board's dialogs ask, where the focus goes and which callback
 * an answer reaches, and that deleted cards can be restored from the toast. The dialogs get mocks
 * for their callbacks, so an answer doesn't close them: a test closes a dialog by rendering it
 * again with `CLOSED`. Half-written tab names outlive the component, which the tests use to
 * imitate a reload.
 */
import { type ComponentProps, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardModalState } from '../../state/useBoardDialogs';
import { BoardModals } from './BoardModals';
import { UndoToast } from './UndoToast';

/**
 * Shared by all tests in the file, so calls add up unless a test clears them.
 */
const answers = {
  closeModals: vi.fn(),
  confirmRenameTab: vi.fn(),
  confirmMoveToTab: vi.fn(),
  confirmDeleteTab: vi.fn(),
  confirmArchiveTab: vi.fn(),
  confirmDeleteSelected: vi.fn(),
  confirmDeleteItem: vi.fn(),
};
const CLOSED: BoardModalState = { type: null, isOpen: false };

/**
 * Holds the state of the checkbox for deleting a tab with its contents, which the board keeps
 * otherwise.
 */
function Modals(props: Pick<ComponentProps<typeof BoardModals>, 'modalState'>) {
  const [withContent, setWithContent] = useState(false);
  return (
    <BoardModals
      {...answers}
      {...props}
      tabs={['All', 'Reading', 'Home']}
      deleteTabWithContent={withContent}
      setDeleteTabWithContent={setWithContent}
    />
  );
}

const dialog = page.getByRole('dialog');
/**
 * Exact, so that a name that merely contains the wanted one doesn't match.
 */
const button = (name: string) => dialog.getByRole('button', { name, exact: true });

// Each row gives the state of the dialog, its question, the label of the confirming button and the
// callback expected. The card with 3 references still counts as 1 item in the question.
test.each<[BoardModalState, string, string, keyof typeof answers]>([
  [
    { type: 'deleteReferencedItem', isOpen: true, data: { id: 1, referenceCount: 3 } },
    'Delete the 1 selected items?',
    'Delete',
    'confirmDeleteItem',
  ],
  [
    { type: 'deleteSelected', isOpen: true, data: 4 },
    'Delete the 4 selected items?',
    'Delete',
    'confirmDeleteSelected',
  ],
  [
    { type: 'deleteTab', isOpen: true, data: 'A & B' },
    'Delete the tag "A & B"?',
    'Delete',
    'confirmDeleteTab',
  ],
  [
    { type: 'archiveTab', isOpen: true, data: 'Home' },
    'Archive the current contents of “Home”?',
    'Archive',
    'confirmArchiveTab',
  ],
])(
  '$type asks before it acts, with the focus on Cancel',
  async (modalState, question, answer, confirm) => {
    answers[confirm].mockClear();
    await render(<Modals modalState={modalState} />);
    await expect.element(dialog.getByText(question)).toBeVisible();
    // With the focus on Cancel, a hasty Enter deletes or archives nothing.
    await expect.element(button('Cancel')).toHaveFocus();
    await button(answer).click();
    expect(answers[confirm]).toHaveBeenCalledOnce();
  },
);

test('the field for a tab’s new name begins with its present one or a half-written one, and can’t be empty', async () => {
  const rename = (data: string) => (
    <Modals modalState={{ type: 'renameTab', isOpen: true, data }} />
  );
  const { rerender, unmount } = await render(rename('Reading'));
  const name = dialog.getByRole('textbox');
  await expect.element(name).toHaveFocus();
  await name.fill('');
  await expect.element(button('Confirm')).toBeDisabled();

  await rerender(<Modals modalState={CLOSED} />);
  // Opened for another tab, the field has to show that tab's name and not the emptied text from
  // before.
  await rerender(rename('Home'));
  await expect.element(name).toHaveValue('Home');
  // Typing replaces “Home” without deleting it first, so the present name has to be selected when
  // the dialog opens.
  await userEvent.keyboard('Garden{Enter}');
  expect(answers.confirmRenameTab).toHaveBeenCalledWith('Garden');

  // The name could not be stored, and the page is loaded again.
  await unmount();
  const next = await render(rename('Home'));
  await expect.element(name).toHaveValue('Garden');
  // A restored draft is continued rather than replaced: the typed text is added after “Garden”.
  await userEvent.keyboard(' path');
  await expect.element(name).toHaveValue('Garden path');
  // Cancel drops the draft, so the next dialog begins with the tab's present name again.
  await button('Cancel').click();
  await next.unmount();
  await render(rename('Home'));
  await expect.element(name).toHaveValue('Home');
});

test('cards can be moved to a tab, out of all tabs or to a new one, whose half-written name is kept', async () => {
  const move = <Modals modalState={{ type: 'moveTab', isOpen: true, data: { count: 2 } }} />;
  const { rerender } = await render(move);
  await expect.element(dialog).toHaveAccessibleName('Move 2 items to...');
  // Reading, Home and the entry that takes cards out of their tabs. “All” is not listed a second
  // time under its own name.
  expect(dialog.getByRole('listitem').elements()).toHaveLength(3);
  await button('Home').click();
  // The dialog is still open after the first choice, as the mock closes nothing.
  await button('Detached (No Tag)').click();
  await expect.element(button('Create')).toBeDisabled();
  await dialog.getByRole('textbox').fill('Trips');

  await rerender(<Modals modalState={CLOSED} />);
  await expect.element(dialog).not.toBeInTheDocument();
  await rerender(move);
  await button('Create').click();
  // Taking cards out of their tabs is reported as a move to “All”. The last call shows that
  // “Trips” was kept while the dialog was closed.
  expect(answers.confirmMoveToTab.mock.calls).toEqual([['Home'], ['All'], ['Trips']]);
});

test('deleted cards can be restored from a message above the composer', async () => {
  const undo = vi.fn();
  await render(
    <>
      <div data-board-bar className="fixed inset-x-0 bottom-0 h-20" />
      <UndoToast
        showUndoToast
        setShowUndoToast={() => {}}
        count={2}
        message=""
        handleUndoAction={undo}
        handleRedoAction={() => {}}
      />
    </>,
  );
  await expect.element(page.getByRole('status')).toHaveTextContent('Deleted 2 items');
  await page.getByRole('button', { name: 'Undo' }).click();
  expect(undo).toHaveBeenCalledOnce();
  expect(page.getByRole('button', { name: 'Redo' }).elements()).toHaveLength(0);
  // The bar is 80px high (`h-20`), so the toast has to end at least that far above the bottom of
  // the window. If the toast is missing, the value is undefined and the check fails.
  const toast = document.querySelector('[data-board-undo]')?.getBoundingClientRect();
  expect(toast?.bottom).toBeLessThanOrEqual(window.innerHeight - 80);
});

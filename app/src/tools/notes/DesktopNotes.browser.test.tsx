/*
 * Drives the notes with key strokes and presses, against a fake desktop shell and the localStorage
 * of the browser. `openNotes` puts the shell in place and then renders, with `answers` as the
 * replies of the shell. The tests compare what the field holds, what is stored and what the shell
 * was asked to do. Some remove the notes and open them again, to see what outlives the component.
 */
import axe from 'axe-core';
import type { ComponentProps } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { fillStorage } from '../../../../tests/page/fillStorage';
import { openSecondWindow } from '../../../../tests/page/secondWindow';
import type { DesktopNotePayload } from '../../bridge/desktopNotes';
import { createFakeShell } from '../../bridge/fakeShell';
import type { Requests } from '../../bridge/requests';
import type { ReferenceTextField } from '../../references/editor/createReferenceEditor';
import DesktopNotes from './DesktopNotes';
import { dropNoteDraft } from './noteDrafts';

const KEY = 'nefo-desktop-notes-v1';
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
/**
 * Missing notes read as an empty list, so a poll may begin before the first save.
 */
const readTexts = () =>
  JSON.parse(localStorage.getItem(KEY) ?? '[]').map(({ text }: { text: string }) => text);

const field = page.getByRole('textbox', { name: 'Note text' });
/**
 * The value holds a link as Markdown, such as `[Garden plan](…)`, and that is what the tests
 * compare.
 */
const text = () => (field.element() as ReferenceTextField).value;
const button = (name: string) => page.getByRole('button', { name });
const item = (name: string | RegExp) => page.getByRole('menuitem', { name });
const status = page.getByRole('status');

beforeEach(async () => {
  // An unsaved text outlives its component, so one left by an earlier test would show up in the
  // next.
  await dropNoteDraft('window');
  await page.viewport(436, 552);
  // The card that links to the board with the id `a` refer to.
  store('nefo-pasteboard', [{ id: 'a', type: 'text', content: 'Garden plan' }]);
});

/**
 * The notes take the full height of their parent, which therefore needs one of its own.
 */
const Screen = (props: ComponentProps<typeof DesktopNotes>) => (
  <div style={{ height: 552 }}>
    <DesktopNotes {...props} />
  </div>
);

async function openNotes(
  answers: Partial<Requests> = {},
  props: ComponentProps<typeof DesktopNotes> = {},
) {
  const shell = createFakeShell(answers);
  vi.stubGlobal('desktopBridge', shell.bridge);
  const screen = await render(<Screen {...props} />);
  return { ...shell, ...screen };
}

test('each key stroke is stored, and a note opens with its last caret position', async () => {
  const today = await openNotes();
  await expect.element(field).toHaveFocus();
  // Four steps back from the end put the caret before `milk`, where `oat ` is written later.
  await userEvent.keyboard('Tea and milk{ArrowLeft}{ArrowLeft}{ArrowLeft}{ArrowLeft}');
  await expect.poll(readTexts).toEqual(['Tea and milk', '', '', '', '', '', '']);
  await button('Note 3').click();
  await userEvent.keyboard('Third');
  await expect.element(button('Note 1')).toHaveAccessibleDescription('Contains content');
  await button('Note 1').click();
  // Nothing presses the field here. Choosing the note must both focus it and restore its caret.
  await userEvent.keyboard('oat ');
  await expect.poll(readTexts).toEqual(['Tea and oat milk', '', 'Third', '', '', '', '']);
  const { violations } = await axe.run(today.container);
  expect(violations).toEqual([]);
  await today.unmount();

  // Slots count from 0, so this asks for the third note, although the first was the last one
  // chosen.
  await openNotes({}, { focusRequest: { slot: 2 } });
  await expect.poll(text).toBe('Third');
  await expect.element(field).toHaveFocus();
});

test('a text that does not fit into storage is kept, even when the window closes', async () => {
  store(KEY, [{ text: 'Tea' }]);
  const today = await openNotes({
    'desktop-notes:send': () => ({ success: false, error: 'storage_full' }),
  });
  // The mock returns `isFull`, so its results tell what kind of failure was reported.
  const hearFailure = vi.fn(({ detail }: CustomEvent) => detail.isFull);
  window.addEventListener('nefo-sync-toast', hearFailure);
  // Comes after `Tea` has been stored, so that only the longer text fails to fit.
  fillStorage();
  await field.click();
  await userEvent.keyboard('{End} and a long list of other things');
  await expect.element(button('Save failed. Click to retry')).toBeVisible();
  expect(readTexts()).toEqual(['Tea']);
  // A failure while writing shows up in the status line alone. The event follows once the user
  // presses the button there.
  expect(hearFailure).not.toHaveBeenCalled();
  await button('Save failed. Click to retry').click();
  expect(hearFailure).toHaveReturnedWith(true);
  await button('Note actions').click();
  await item('Send to Board').click();
  // The first result stems from the retry, the second from the sending, which the shell answers
  // with `storage_full`.
  await expect
    .poll(() => hearFailure.mock.results)
    .toMatchObject([{ value: true }, { value: true }]);
  await expect.element(item('Send to Board')).not.toBeInTheDocument();
  window.removeEventListener('nefo-sync-toast', hearFailure);
  await today.unmount();

  const tomorrow = await openNotes();
  // The stored note is still `Tea`, so the longer text must have been kept outside localStorage.
  await expect.poll(text).toBe('Tea and a long list of other things');
  // Makes room again by removing the keys that begin with a digit, which spares the notes.
  // `Object.keys` returns a fixed list, so removing keys in the loop skips none.
  for (const key of Object.keys(localStorage)) if (/^\d/.test(key)) localStorage.removeItem(key);
  await button('Save failed. Click to retry').click();
  await expect.poll(() => readTexts()[0]).toBe('Tea and a long list of other things');
  await expect.element(status).toBeEmptyDOMElement();
  await tomorrow.unmount();
});

test('a word that is still being composed stays in its own note when another note is chosen', async () => {
  store(KEY, [{ text: 'One' }, { text: 'Two' }]);
  const { rerender } = await openNotes();
  await userEvent.keyboard('{End}');
  const composition = { text: ' ni', selectionStart: 3, selectionEnd: 3 };
  // Goes through the protocol of the browser, so that the word is left unfinished, with the caret
  // after its 3 characters.
  await cdp().send('Input.imeSetComposition', composition);
  // The switch has to end the composition while the first note is still the current one. Otherwise
  // ` ni` would be lost or end up in `Two`.
  await rerender(<Screen focusRequest={{ slot: 1 }} />);
  await expect.poll(text).toBe('Two');
  await userEvent.keyboard('{End}!');
  await expect.poll(() => readTexts().slice(0, 2)).toEqual(['One ni', 'Two!']);
});

test('links that an older version stored apart move into the text, and clearing it can be undone', async () => {
  store('nefo-tasks', [{ id: 1, text: 'Dig' }]);
  const references = [
    { kind: 'task', sourceId: 1 },
    { kind: 'board', sourceId: 2 },
  ];
  // Uses both old shapes at once, a single `reference` and a list. The single one comes first in
  // the text. No card with the id 2 is stored, so its link shows the id in place of a title.
  store(KEY, [{ text: 'Read it', reference: { kind: 'board', sourceId: 'a' }, references }]);
  await openNotes();
  const links = [
    `[Garden plan](${location.origin}/board/a)`,
    `[Dig](${location.origin}/brain-dump?task=1)`,
    `[2](${location.origin}/board/2)`,
  ];
  const whole = [...links, 'Read it'].join('\n\n');
  await expect.poll(() => readTexts()[0]).toBe(whole);
  // If the old field stayed, its link would be put in front of the text again.
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')[0].reference).toBeNull();

  await button('Note actions').click();
  await item('Clear note').click();
  await expect.poll(() => readTexts()[0]).toBe('');
  await button('Undo').click();
  await expect.poll(() => readTexts()[0]).toBe(whole);
  // The undo brings words back and removes none, so it leaves nothing to undo in turn.
  await expect.element(button('Undo')).not.toBeInTheDocument();

  await button('Note actions').click();
  await item('Clear note').click();
  await expect.element(button('Undo')).toBeVisible();
  // `with` returns a copy in which only the first note is replaced.
  const elsewhere = JSON.parse(localStorage.getItem(KEY) ?? '').with(0, { id: 0, text: 'New' });
  // Written from a second window, because a window gets no storage event for its own changes.
  openSecondWindow().localStorage.setItem(KEY, JSON.stringify(elsewhere));
  await expect.poll(text).toBe('New');
  // The offer was made for the empty text. Now that the note says `New`, an undo would work on a
  // text from elsewhere.
  await expect.element(button('Undo')).not.toBeInTheDocument();
});

test('a note can link to an old or new card, and the link opens from the text and the preview', async () => {
  const { calls } = await openNotes();
  await userEvent.keyboard('See ');
  await button('Note actions').click();
  await item('Reference').click();
  // The picker has the focus now, so the link has to find its way back to the caret after `See `.
  await userEvent.keyboard('garden');
  await button('Garden plan').click();
  await expect.element(field).toHaveFocus();
  // Shows that the caret stands behind the link and not at its old place.
  await userEvent.keyboard('!');
  const link = `[Garden plan](${location.origin}/board/a)`;
  await expect.poll(text).toBe(`See ${link}!`);

  await button('Note actions').click();
  await item('Reference').click();
  await userEvent.keyboard('Brand new');
  await expect.element(button('Create and reference “Brand new”')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  await expect.poll(text).toContain('[Brand new](');

  await userEvent.keyboard('{Control>}{Shift>}m{/Shift}{/Control}');
  await page.getByRole('link', { name: 'Garden plan' }).click();
  expect(calls).toContainEqual(['open-external', `${location.origin}/board/a`]);
  // The first press met no listener for this event and went to the shell. This listener takes the
  // event and cancels it.
  const preview = vi.fn((event: Event) => event.preventDefault());
  window.addEventListener('board:preview', preview, { once: true });
  await page.getByRole('link', { name: 'Garden plan' }).click();
  expect(preview).toHaveBeenCalledOnce();
  // Hits the word `See`, to the left of the link, since a press on plain text leads back to the
  // editor.
  await page
    .getByRole('paragraph')
    .filter({ hasText: 'See' })
    .click({ position: { x: 4, y: 8 } });
  await expect.element(field).toHaveFocus();
});

test('whoever goes on writing after sending a note or choosing it again writes into it', async () => {
  await openNotes({ 'desktop-notes:send': () => ({ success: true, id: 'sent' }) });
  // `, please` has 8 characters, so the caret ends up right after `Tea`.
  await userEvent.keyboard('Tea, please{ArrowLeft>8/}');
  await button('Note actions').click();
  await item('Send to Board').click();
  await expect.element(item('Send to Board')).toHaveTextContent('Sent');
  // The focus is still in the menu. The key press of `s` moves it to the editor early enough for
  // that letter to be written too.
  await userEvent.keyboard('s and milk');
  await button('Note 1').click();
  // A space does not call the editor back as a letter does, so the press on the current note must
  // have focused it already.
  await userEvent.keyboard(' too');
  await expect.poll(text).toBe('Teas and milk too, please');
  await expect.element(item('Send to Board')).not.toBeInTheDocument();
});

test('a note is sent as it is, and the result is shown until the note changes', async () => {
  const send = vi.fn((_note: DesktopNotePayload) => ({ success: true, id: 'sent' }) as const);
  const { bridge, calls } = await openNotes({ 'desktop-notes:send': send });
  await userEvent.keyboard('Pay rent @tomorrow{Enter}Tea');
  await expect.element(page.getByText('Schedule task for')).toHaveTextContent('Tomorrow');
  await button('Note actions').click();
  await item('Send to Board').click();
  await expect.element(item('Send to Board')).toHaveTextContent('Sent');
  await item('Send to BrainDump').click();
  await expect.element(item('Send to BrainDump')).toHaveTextContent('Sent');
  await expect.element(item('Send to Reminders')).not.toBeInTheDocument();
  const note = { slot: 0, text: 'Pay rent @tomorrow\nTea' };
  expect(send.mock.calls).toEqual([
    [{ ...note, target: 'board' }],
    [
      {
        ...note,
        target: 'brainDump',
        entries: [
          { text: 'Pay rent', dueDate: '2026-09-19', subtasks: [] },
          { text: 'Tea', dueDate: null, subtasks: [] },
        ],
      },
    ],
  ]);
  // The link belongs to the latest result, so it leads to the task and not to the card sent
  // before.
  await item('Open').click();
  expect(calls).toContainEqual(['open-external', `${location.origin}/brain-dump?task=sent`]);
  await expect.element(button('Note actions')).toHaveFocus();

  await field.click();
  // One more character makes the note differ from what was sent, so the result has to go.
  await userEvent.keyboard('!');
  await button('Note actions').click();
  await expect.element(item('Open')).not.toBeInTheDocument();

  await item('Send to Board').click();
  await expect.element(item('Open')).toBeVisible();
  // A promise that never settles keeps the sending under way, so the menu can be checked before an
  // answer comes.
  vi.spyOn(bridge, 'desktopNotesSend').mockReturnValue(new Promise(() => {}));
  await item('Send to Board').click();
  await expect.element(item('Open')).not.toBeInTheDocument();
});

test('if the list of reminders is gone, the menu asks for another, and a refusal says what to do', async () => {
  vi.spyOn(navigator, 'platform', 'get').mockReturnValue('MacIntel');
  const answers = ['reminders_list_missing', 'reminders_permission_denied'];
  const send = vi.fn((_note: DesktopNotePayload) => {
    // The answers are used up in turn: the list is missing, then access is refused, and with none
    // left the third sending succeeds.
    const error = answers.shift();
    return error ? { success: false as const, error } : { success: true as const, id: 'r' };
  });
  const lists = [
    { id: 'home', name: 'Home', account: 'Cloud' },
    { id: 'work', name: 'Work', account: 'Cloud' },
  ];
  // This list is not among those that the shell offers, as if it had been deleted since.
  store('nefo-desktop-notes-reminder-list', { id: 'old', name: 'Old' });
  await openNotes({
    'desktop-notes:send': send,
    'desktop-notes:reminder-lists': () => ({ success: true, defaultId: 'home', lists }),
  });
  await userEvent.keyboard('Tea');
  await button('Note actions').click();
  await item('Send to Reminders').click();
  await expect.element(page.getByText('The previous list no longer exists')).toBeVisible();
  await expect.element(item('Home')).toHaveTextContent('Cloud · Default');
  await item('Work').click();
  await expect.element(page.getByText('Allow TAVRIN to control Reminders')).toBeVisible();
  await item('Send to Reminders').click();
  await item('Work').click();
  await expect.element(item('Send to Reminders')).toHaveTextContent('Sent');
  // The remembered list is tried first, without asking. The choice of `Work` is sent twice because
  // the first attempt was refused.
  expect(send.mock.calls.map(([{ reminderListId }]) => reminderListId)).toEqual([
    'old',
    'work',
    'work',
  ]);
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Note actions')).toHaveFocus();
});

test('a failure of the desktop application is shown, and the note stays', async () => {
  // One call throws and the other answers with an error, and both must end in a message. The panel
  // is used because the window has no button to open another.
  await openNotes(
    {
      'desktop-notes:send': () => {
        throw new Error('gone');
      },
      'desktop:run-shortcut-action': () => ({ success: false, error: 'app_not_ready' }),
    },
    { surface: 'panel' },
  );
  await field.click();
  await userEvent.keyboard('Tea');
  await button('Open in a separate window').click();
  await expect.element(status).toHaveTextContent('Could not open the note window');
  await button('Note actions').click();
  await item('Send to Board').click();
  // The failed opening is still remembered, but the result of a sending takes its place in the
  // status line.
  await expect.element(status).toHaveTextContent('Could not send to Board. Try again');
  expect(readTexts()[0]).toBe('Tea');
});

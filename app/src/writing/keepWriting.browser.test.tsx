/*
 * Checks in a real browser where keys go once a half-written text has lost the focus: to presses,
 * menus, dialogs, closed editors, Tab or another window. `keepWriting` is installed once for the
 * whole module, so its listeners serve all tests. Small components imitate a page, layered dialogs
 * and editors that disappear on blur. The tests write something, move the focus away and type on.
 * Field values, the focus and the counts of three shared mocks then tell whether a key became
 * text, a shortcut or a press.
 */
import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useLayoutEffect,
  useReducer,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { lookAway } from '../../../tests/page/lookAway';
import { DEFAULT_SHORTCUTS } from '../records/appShortcuts';
import { useGlobalShortcut } from '../services/useGlobalShortcut';
import { Dialog } from '../ui/Dialog';
import { PopoverMenu } from '../ui/PopoverMenu';
import { SearchField } from '../ui/SearchField';
import { keepWriting } from './keepWriting';

keepWriting();
const press = vi.fn();
const startTimer = vi.fn();
const send = vi.fn();
// The mocks outlive a single test, so a count of one would otherwise include calls from earlier
// tests. `void` keeps the hook from returning anything, since Vitest runs a returned function as
// cleanup.
beforeEach(() => void vi.clearAllMocks());

/**
 * Shift+Enter is left to the browser, which adds a new line. A plain Enter is only counted: the
 * text stays in the field, so a test can still look at it afterwards.
 */
function sendByEnter(event: KeyboardEvent) {
  if (event.key !== 'Enter' || event.shiftKey) return;
  event.preventDefault();
  send();
}

function Page({ hasField = true }) {
  // The tests type f to trigger this shortcut. Many of them therefore use a word with f right
  // after a press: the letter ends up either in a field or in the count of `startTimer`.
  useGlobalShortcut(DEFAULT_SHORTCUTS.toggleFocusTimer, startTimer);
  const [search, setSearch] = useState('Milk');
  // The composer comes first so that the `field` locator finds it. Without `hasField`, the first
  // text box is the search field.
  return (
    <>
      {hasField && <textarea className="composer-field" onKeyDown={sendByEnter} />}
      <button type="button" role="tab">
        Home
      </button>
      <SearchField value={search} onChange={setSearch} placeholder="Search" />
      <button type="button" aria-expanded={true} onClick={press}>
        Work
      </button>
      <div draggable>Dinner</div>
      <button type="submit">Send</button>
      <Layers />
    </>
  );
}

/**
 * Only a click on Tasks changes `isShown`. A letter that brings the input back must therefore have
 * led to a click on that button. The input keeps its text nowhere else, so it comes back empty.
 */
function Half() {
  const [isShown, setShown] = useState(true);
  return (
    <>
      <button type="button" aria-pressed={isShown} onClick={() => setShown(!isShown)}>
        Tasks
      </button>
      <button type="button" aria-pressed={true}>
        Days
      </button>
      {isShown && <input aria-label="New task" />}
    </>
  );
}

/**
 * Month opens a real menu, while Year only claims to be expanded and opens nothing, so the focus
 * can stay on the button itself. The dialog has a text field, unlike the one that `Nested` makes
 * without children.
 */
function Layers() {
  const [isOpen, setOpen] = useState(false);
  const [isAsking, ask] = useState(false);
  // A one-way switch: the reducer returns true whatever it is given, so after the first click the
  // button takes keys until the component is gone.
  const [isRecording, record] = useReducer(() => true, false);
  // Choosing the item counts as a press, which shows whether a typed space has activated it by
  // mistake.
  const items = [{ id: 'week', label: 'Week', onSelect: press }];
  return (
    <>
      <button type="button" aria-haspopup onClick={() => setOpen(true)}>
        Month
      </button>
      <button type="button" aria-haspopup aria-expanded>
        Year
      </button>
      <PopoverMenu label="View" open={isOpen} items={items} onClose={() => setOpen(false)} />
      <button type="button" onClick={() => ask(true)}>
        Help
      </button>
      <Dialog isOpen={isAsking} onClose={() => ask(false)} aria-label="Answers">
        <button type="button" data-takes-keys={isRecording} onClick={record} onKeyDown={press}>
          Record
        </button>
        <button type="button">Friend</button>
        <button type="button" onClick={() => ask(false)}>
          Done
        </button>
        <p>Your name</p>
        <input aria-label="Name" />
      </Dialog>
    </>
  );
}

/**
 * Put inside itself, it gives a dialog that was opened from another one. Each level has its own
 * open state, so closing one doesn't change the state of the other.
 */
function Nested({ name, children }: { name: string; children?: ReactNode }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        {name}
      </button>
      <Dialog isOpen={isOpen} onClose={() => setOpen(false)} aria-label={name}>
        {children}
      </Dialog>
    </>
  );
}

/** Gives the focus to something beside the pressed control. */
function Patterns() {
  const [isOpen, setOpen] = useState(false);
  const start = useRef<HTMLButtonElement>(null);
  const close = () => {
    // The focused button has to be gone before Start gets the focus. Without `flushSync`, React
    // would remove it only after this handler, and the focus would move while the button is still
    // there.
    flushSync(() => setOpen(false));
    start.current?.focus();
  };
  return (
    <>
      <button ref={start} type="button">
        Start
      </button>
      <button type="button" onClick={() => setOpen(true)}>
        Patterns
      </button>
      {isOpen && <button ref={(pattern) => pattern?.focus()} type="button" onKeyDown={close} />}
    </>
  );
}

/** A row whose editor closes without the focus, beside a panel. */
function Row() {
  // The editor keeps its text nowhere else: each time it opens, it starts with "Call" again. Tests
  // that reopen it therefore check the focus, or fill in that same word.
  const [isEditing, setEditing] = useState(true);
  const [isShown, setShown] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const hide = () => setShown(false);
  // The effect returns a cleanup only while the panel is shown, so opening it moves nothing. When
  // `isShown` goes back to false, by a key in the panel or by its blur, the cleanup gives the
  // focus to Layouts and not to the editor.
  useLayoutEffect(() => (isShown ? () => button.current?.focus() : undefined), [isShown]);
  return (
    <>
      <div data-record-id="1">
        {isEditing ? (
          <textarea aria-label="Task" defaultValue="Call" onBlur={() => setEditing(false)} />
        ) : (
          <button type="button" data-row-start="" onClick={() => setEditing(true)} />
        )}
      </div>
      <input type="radio" aria-label="Strong" />
      <button ref={button} type="button" onClick={() => setShown(true)}>
        Layouts
      </button>
      {isShown && <input ref={(panel) => panel?.focus()} onKeyDown={hide} onBlur={hide} />}
    </>
  );
}

/** A text that is stored without spaces at its end as soon as its editor loses the focus. */
function Text() {
  const [text, setText] = useState('Call');
  const [isEditing, setEditing] = useState(false);
  const store = ({ target }: FocusEvent<HTMLTextAreaElement>) => {
    // "Call Tom " is stored as "Call Tom". An editor opened again with that has lost the space,
    // and "now" typed at its end would make "Call Tomnow".
    setText(target.value.trim());
    setEditing(false);
  };
  const open = () => setEditing(true);
  return (
    <div data-record-id="1">
      {isEditing && (
        <textarea ref={(editor) => editor?.focus()} defaultValue={text} onBlur={store} />
      )}
      <button type="button" data-row-start="" onClick={open}>
        {text}
      </button>
    </div>
  );
}

/**
 * A locator is looked up anew at each use. This one means whatever text box comes first at that
 * moment: the composer in `Page`, the editor in `Text`.
 */
const field = page.getByRole('textbox').first();
const button = page.getByRole('button', { name: 'Work' });

test('whoever presses a control in mid-sentence goes on at the same place', async () => {
  await render(<Page />);
  await field.click();
  // Three steps back from the end of eight characters put the caret at 5, before "mom". A caret
  // that came back at the end would give "Call momfor ".
  await userEvent.keyboard('Call mom{ArrowLeft>3/}');
  await button.click();
  await button.click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('for ');
  await page.getByText('Dinner').click();
  // The first key after this press is a space, which Backspace takes away again, and the next
  // letter comes with Shift held down. None of these may lose the place between "for " and "mom".
  await userEvent.keyboard(' {Backspace}{Shift>}F{/Shift}rank, ');
  await expect.element(field).toHaveValue('Call for Frank, mom');
  expect(press).toHaveBeenCalledTimes(2);
  expect(startTimer).not.toHaveBeenCalled();
});

test('right after a press, Escape is meant for what was pressed, and then for the text', async () => {
  const [cancel, close] = [vi.fn(), vi.fn()];
  await render(
    <>
      <input className="composer-field" onKeyDown={({ key }) => key === 'Escape' && cancel()} />
      <button type="button" onKeyDown={close}>
        Select
      </button>
    </>,
  );
  await field.fill('Call');
  await page.getByRole('button').click();
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  expect(close).toHaveBeenCalledOnce();
  await userEvent.keyboard('{Escape}');
  // The second Escape doesn't reach the field's handler either, so pressing the key repeatedly
  // can't cancel the text. Only after another character has been typed does Escape belong to the
  // field.
  expect(cancel).not.toHaveBeenCalled();
  await userEvent.keyboard('!{Escape}');
  expect(cancel).toHaveBeenCalledOnce();
});

test.each([
  ['menu', 'Month', 'menuitem'],
  ['dialog', 'Settings', 'dialog'],
])('who types on with a %s open has only looked into it', async (_layer, name, role) => {
  await render(
    <>
      <Page />
      <Nested name="Settings" />
    </>,
  );
  await field.click();
  await userEvent.keyboard('Call');
  await page.getByRole('button', { name }).click();
  await expect.element(page.getByRole(role)).toHaveFocus();
  // The first key is a space, which would activate a focused menu item. The item's `onSelect` is
  // `press`, so a count of zero shows that the space was taken as text.
  await userEvent.keyboard(' mom');
  await expect.element(field).toHaveValue('Call mom');
  await expect.element(page.getByRole(role)).not.toBeInTheDocument();
  expect(press).not.toHaveBeenCalled();
});

test('the caret is back after Escape, whatever that gives the focus to', async () => {
  await render(
    <>
      <Page />
      <Patterns />
    </>,
  );
  await field.fill('Call');
  await page.getByRole('button', { name: 'Patterns' }).click();
  await userEvent.keyboard('{Escape}');
  await expect.element(field).toHaveFocus();
});

test('who types on leaves a dialog together with the one that it was opened from', async () => {
  await render(
    <>
      <Page />
      <Nested name="Settings">
        <Nested name="Data" />
      </Nested>
    </>,
  );
  await field.fill('Call');
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Data' }).click();
  // Both dialogs have to give way to one key, as the text lies beneath the outer one.
  await userEvent.keyboard(' mom');
  await expect.element(field).toHaveValue('Call mom');
});

test('who types in a dialog that asks for a name writes that, and goes on there', async () => {
  await render(<Page />);
  await field.click();
  await userEvent.keyboard('Call');
  await page.getByRole('button', { name: 'Help' }).click();
  const name = page.getByRole('textbox', { name: 'Name' });
  await expect.element(page.getByRole('dialog')).toHaveFocus();
  // The dialog itself has the focus and not its input. Because it contains a text field, the
  // letters go there instead of closing the dialog and going on with "Call".
  await userEvent.keyboard('An');
  await page.getByText('Your name').click();
  await userEvent.keyboard('na');
  await expect.element(name).toHaveValue('Anna');
  await expect.element(field).toHaveValue('Call');
  await page.getByRole('button', { name: 'Done' }).click();
  await userEvent.keyboard(' mom');
  await expect.element(field).toHaveValue('Call mom');
});

test('whoever has continued a new text in a dialog goes on behind that', async () => {
  await render(<Page />);
  await field.fill('Call');
  await page.getByRole('button', { name: 'Help' }).click();
  await expect.element(page.getByRole('dialog')).toHaveFocus();
  // Both fields show the same draft.
  (field.element() as HTMLTextAreaElement).value = 'Call mom';
  await page.getByRole('button', { name: 'Done' }).click();
  // The caret stood at 4 when the dialog opened. Put back there, the new word would make "Call now
  // mom". As the text has grown to eight characters meanwhile, it goes on at the end.
  await userEvent.keyboard(' now');
  await expect.element(field).toHaveValue('Call mom now');
});

test.each([
  ['in a dialog', 'Help', 'Name', 'Friend'],
  ['that searches', 'Home', 'Search', 'Work'],
  ['that searches, with a menu open,', 'Home', 'Search', 'Month'],
  [
    'that searches, with a menu open that leaves the focus to its button,',
    'Home',
    'Search',
    'Year',
  ],
])('a text %s goes on after a press beside it', async (_which, start, label, control) => {
  await render(<Page />);
  await page.getByText(start).click();
  const text = page.getByRole('textbox', { name: label });
  await text.fill('An');
  await page.getByRole('button', { name: control }).click();
  // With Month or Year, the focus need not be back before the next key. For these two, only the
  // value after the letter counts.
  if (!/Month|Year/.test(control)) await expect.element(text).toHaveFocus();
  await userEvent.keyboard('f');
  await expect.element(text).toHaveValue('Anf');
  expect(startTimer).not.toHaveBeenCalled();
});

test('a module in a preview keeps its half-written text, too', async () => {
  await render(
    <div role="dialog">
      <section className="card">
        <Row />
        <ul>
          <li>Dinner</li>
        </ul>
      </section>
    </div>,
  );
  const task = page.getByRole('textbox', { name: 'Task' });
  await task.click();
  await userEvent.keyboard('Call');
  await page.getByText('Dinner').click();
  // Unlike a press on a control, this one on plain text does close the editor. The next letter has
  // to open the row again through its start button.
  await expect.element(task).not.toBeInTheDocument();
  await userEvent.keyboard('m');
  await expect.element(task).toHaveFocus();
});

test('a key for a new shortcut is no word', async () => {
  await render(<Page />);
  await field.fill('Call');
  await page.getByRole('button', { name: 'Help' }).click();
  await page.getByRole('textbox', { name: 'Name' }).fill('Anna');
  await page.getByRole('button', { name: 'Record' }).click();
  // Since the click on Record, `data-takes-keys` is true, so the letter belongs to that button,
  // although two fields hold unfinished text. The click itself called `record`, so the one call of
  // `press` comes from this key.
  await userEvent.keyboard('f');
  expect(press).toHaveBeenCalledOnce();
  await expect.element(field).toHaveValue('Call');
});

test('a letter shows the text again that a press has hidden', async () => {
  await render(<Half />);
  const input = page.getByRole('textbox', { name: 'New task' });
  await input.click();
  await userEvent.keyboard('Call');
  await page.getByRole('button', { name: 'Tasks' }).click();
  await expect.element(input).not.toBeInTheDocument();
  await userEvent.keyboard('m');
  await expect.element(input).toHaveFocus();
});

test('whoever hides the module in mid-sentence goes on in the next one', async () => {
  await render(<Page />);
  // A second render has its own container. `rerender(null)` thus removes only this module, and the
  // composer of `Page` is left to take the next words. "Dentist" doesn't move along with them.
  const { rerender } = await render(
    <section className="card">
      <input className="composer-field" aria-label="New event" />
    </section>,
  );
  await page.getByLabelText('New event').click();
  await userEvent.keyboard('Dentist');
  await page.getByRole('button', { name: 'Work' }).click();
  await rerender(null);
  await userEvent.keyboard('at ten');
  expect(document.querySelector('textarea')?.value).toBe('at ten');
});

test('whoever presses Tab to indent a line goes on in the text', async () => {
  await render(<Page />);
  await field.fill('Hotel: ');
  // The Tab adds nothing to the text, and the first letter after it goes on in the field. Four
  // Tabs, in a later test, count as reaching a control, where the same letter is a shortcut.
  await userEvent.keyboard('{Tab}five nights');
  await expect.element(field).toHaveValue('Hotel: five nights');
});

test('whoever drags something after a space begins a new word', async () => {
  await render(
    <>
      <Text />
      <div draggable>Dinner</div>
    </>,
  );
  await page.getByRole('button').click();
  await userEvent.keyboard('{End} Tom ');
  const event = page.getByText('Dinner');
  await event.click();
  // A plain click makes no dragend, so the event is sent by hand. It has to bubble to be heard
  // further up the page.
  event.element().dispatchEvent(new DragEvent('dragend', { bubbles: true }));
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('now');
  await expect.element(field).toHaveValue('Call Tom now');
});

test.each(['Home', 'Work'])(
  'Enter after a press on "%s" sends what is being written',
  async (name) => {
    await render(<Page />);
    await field.fill('Call mom');
    await page.getByText(name).click();
    // On a focused button, Enter would be a click. `send` is called only by the composer's own key
    // handler, so its one call proves that the key arrived there.
    await userEvent.keyboard('{Enter}');
    expect(send).toHaveBeenCalledOnce();
    await expect.element(field).toHaveFocus();
  },
);

test('a new line and what is pasted go into the half-written text, too', async () => {
  await render(<Page />);
  await field.fill('Tom');
  // Cutting "Tom" empties the field and gives the clipboard a known content for the paste below.
  await userEvent.keyboard('{Control>}ax{/Control}Call ');
  await button.click();
  await userEvent.keyboard('{Control>}v{/Control}');
  await button.click();
  // Shift keeps `sendByEnter` from taking the key. The new line is also the first thing typed
  // after a press, so it has to find its way back to the text like a letter.
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}at 5');
  await expect.element(field).toHaveValue('Call Tom\nat 5');
});

test.each<[string, () => Promise<unknown>]>([
  ['a control that was reached by keyboard', () => userEvent.keyboard('{Tab>4/}')],
  ['the button that sends the text', () => page.getByRole('button', { name: 'Send' }).click()],
  ['the page beside all controls', () => userEvent.click(document.body)],
  [
    'a control after a search that is finished',
    async () => {
      await page.getByRole('textbox', { name: 'Search' }).click();
      // Enter ends the search. After that, a press on Work no longer leads back to the search
      // field, as it does in the cases above, and f doesn't fall back to "Call mom" either.
      await userEvent.keyboard('{Enter}');
      await button.click();
    },
  ],
])('keys stay shortcuts at %s', async (_where, leave) => {
  await render(<Page />);
  await field.fill('Call mom');
  await leave();
  await userEvent.keyboard('f');
  expect(startTimer).toHaveBeenCalledOnce();
  await expect.element(field).toHaveValue('Call mom');
});

test.each([
  ['no shortcut until the user presses something', '', 0],
  ['a shortcut at once if Enter has closed it', '{Enter}', 1],
  ['a shortcut at once if Escape has closed it', '{Escape}', 1],
])('after a field has disappeared, a letter is %s', async (_rule, end, starts) => {
  const { rerender } = await render(<Page />);
  await field.click();
  await userEvent.keyboard(`Call${end}`);
  // The field takes the focus with it when it is removed. After a bare "Call", the user may still
  // be in mid-word, so f must not start the timer. Enter or Escape has ended the text, so there it
  // may.
  await rerender(<Page hasField={false} />);
  await userEvent.keyboard('f');
  expect(startTimer).toHaveBeenCalledTimes(starts);
  // A press on the page ends this waiting, so the next f counts in all three cases: 0 becomes 1,
  // and 1 becomes 2.
  await userEvent.click(document.body);
  await userEvent.keyboard('f');
  expect(startTimer).toHaveBeenCalledTimes(starts + 1);
});

test('a space between words presses no button, and a space alone does', async () => {
  await render(<Page />);
  // Focused by script, because a click would already be counted by `press`.
  (button.element() as HTMLElement).focus();
  await userEvent.keyboard('Tango dance');
  expect(press).not.toHaveBeenCalled();
  // With only a tap of Shift between it and the last letter, this space counts as alone and
  // presses the button.
  await userEvent.keyboard('{Shift} ');
  expect(press).toHaveBeenCalledOnce();
});

test.each<[string, () => Promise<unknown>]>([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['a press beside it', () => userEvent.click(document.body)],
  [
    'Escape, before one more press',
    async () => {
      await userEvent.keyboard('{Escape}');
      // The editor must have the focus again before any letter is typed, so that the press on the
      // radio button is once more a press in mid-sentence.
      await expect.element(page.getByRole('textbox', { name: 'Task' })).toHaveFocus();
      await page.getByRole('radio').click();
    },
  ],
  [
    'a choice and one more press',
    async () => {
      await page.getByRole('radio').click();
      await page.getByRole('radio').click();
    },
  ],
])(
  'an editor stays open while a panel is, and takes the next letter when that closes by %s',
  async (_how, close) => {
    await render(<Row />);
    const task = page.getByRole('textbox', { name: 'Task' });
    await task.click();
    await userEvent.keyboard('Call');
    await page.getByRole('button', { name: 'Layouts' }).click();
    await close();
    await userEvent.keyboard('m');
    await expect.element(task).toHaveFocus();
  },
);

test.each([
  ['an input, which browsers select then,', 'New task'],
  ['an editor, which has closed by then,', 'Task'],
])('who leaves %s by Tab and comes back goes on there', async (_what, name) => {
  await render(
    <>
      <Half />
      <Row />
    </>,
  );
  // Without `exact`, "Task" would also match "New task", since names are otherwise compared by
  // substring and without regard to case.
  const text = page.getByRole('textbox', { name, exact: true });
  await text.fill('Call');
  // Browsers select the whole text of an input that is reached by Tab, so " mom" would replace
  // "Call". The editor of `Row` has given way to its start button by then and has to be opened
  // again.
  await userEvent.keyboard('{Tab>2/}{Shift>}{Tab>2/}{/Shift} mom');
  await expect.element(text).toHaveValue('Call mom');
});

test('a field does not hear that its window loses the focus and gets it back', async () => {
  const [select, save] = [vi.fn(), vi.fn()];
  await render(<input aria-label="Name" onFocus={select} onBlur={save} />);
  await page.getByRole('textbox', { name: 'Name' }).click();
  lookAway();
  // React calls `onFocus` on focusin and `onBlur` on focusout. If this event got through to it,
  // `select` would be called a second time.
  document.activeElement?.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
  expect(select).toHaveBeenCalledOnce();
  expect(save).not.toHaveBeenCalled();
  // A real loss of the focus must still be heard, and only once, although the earlier one was kept
  // from the field.
  await userEvent.click(document.body);
  expect(save).toHaveBeenCalledOnce();
});

test('whoever pauses a video in mid-sentence goes on with the sentence', async () => {
  await render(
    <>
      <Page />
      <iframe title="Video" srcDoc="Playing" />
    </>,
  );
  await field.click();
  await userEvent.keyboard('Water ');
  await page.getByTitle('Video').click();
  // While a frame has the focus, keys go to its own document and can't be caught on this page. The
  // focus must therefore be back before the next key, not because of it.
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('it');
  await expect.element(field).toHaveValue('Water it');
});

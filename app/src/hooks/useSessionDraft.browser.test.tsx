/*
 * Mounts the same composer as a card, as a large view and as a sheet that closes when it sends,
 * all with one draft key. The tests check what passes between them through the draft, and that
 * session storage is empty once the text was sent.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { type Locator, page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { useSessionDraft } from './useSessionDraft';

type ComposerProps = { label: string; onSent?: () => void };

function Composer({ label, onSent }: ComposerProps) {
  const [text, setText, , attach] = useSessionDraft('nefo-board-input-draft');
  // Clears the text first, as `onSent` may remove the field.
  const send = () => {
    setText('');
    onSent?.();
  };
  return (
    <form action={send}>
      <input
        ref={attach}
        aria-label={label}
        value={text}
        onChange={(e) => setText(e.target.value)}
      />
    </form>
  );
}

const inputOf = (field: Locator) => field.element() as HTMLInputElement;

/** While a module is maximised, its card stays on the page below the large view, and is inert. */
function Dashboard({ isMaximized = false }) {
  return (
    <>
      <div inert={isMaximized}>
        <Composer label="card" />
      </div>
      {isMaximized && <Composer label="large" />}
    </>
  );
}

function Sheet() {
  const [isOpen, setOpen] = useState(true);
  return isOpen && <Composer label="sheet" onSent={() => setOpen(false)} />;
}

// The card stays mounted all the time, so it has to take over what was typed in the large view,
// not just read the draft when it mounts.
test('card and large view share a draft, which is deleted when it is sent', async () => {
  const { rerender } = await render(<Dashboard />);
  const card = page.getByLabelText('card');
  const large = page.getByLabelText('large');
  await card.fill('Call');

  await rerender(<Dashboard isMaximized />);
  await expect.element(large).toHaveValue('Call');
  await large.fill('Call Mina');
  await rerender(<Dashboard />);
  await expect.element(card).toHaveValue('Call Mina');

  await rerender(<Dashboard isMaximized />);
  inputOf(large).form?.requestSubmit();
  await expect.element(large).toHaveValue('');
  await rerender(<Dashboard />);
  await expect.element(card).toHaveValue('');
  // An empty text must leave no entry behind, not even an empty one.
  expect(sessionStorage.length).toBe(0);
});

test('a removed field keeps its last words as a draft, and nothing after they were sent', async () => {
  const field = page.getByLabelText('sheet');
  const first = await render(<Sheet />);
  // As if an input method were still composing the word: no event has reported it.
  inputOf(field).value = 'Call';
  // React's state is still empty here, so the word can only come from the field itself.
  await first.unmount();

  await render(<Sheet />);
  await expect.element(field).toHaveValue('Call');
  inputOf(field).form?.requestSubmit();
  await expect.element(field).not.toBeInTheDocument();
  // Closing the sheet removes the field right after sending, which must not store the sent words
  // again.
  expect(sessionStorage.length).toBe(0);
});

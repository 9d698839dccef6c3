import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { useSessionDraft } from './useSessionDraft';

function Composer({ label }: { label: string }) {
  const [text, setText, , attach] = useSessionDraft('nefo-board-input-draft');
  return (
    <form action={() => setText('')}>
      <input
        ref={attach}
        aria-label={label}
        value={text}
        onChange={(e) => setText(e.target.value)}
      />
    </form>
  );
}

/** The dashboard keeps the card of a maximised module, inert, under the large view. */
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

test('a draft goes on in the large view, comes back to the card and ends when it is sent', async () => {
  const page = await render(<Dashboard />);
  const card = page.getByLabelText('card');
  const large = page.getByLabelText('large');
  await card.fill('Call');

  await page.rerender(<Dashboard isMaximized />);
  await expect.element(large).toHaveValue('Call');
  await large.fill('Call Mina');
  await page.rerender(<Dashboard />);
  await expect.element(card).toHaveValue('Call Mina');

  await page.rerender(<Dashboard isMaximized />);
  (large.element() as HTMLInputElement).form?.requestSubmit();
  await expect.element(large).toHaveValue('');
  await page.rerender(<Dashboard />);
  await expect.element(card).toHaveValue('');
  expect(sessionStorage.length).toBe(0);
});

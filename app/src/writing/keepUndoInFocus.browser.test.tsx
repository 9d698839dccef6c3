/*
 * Checks in a real browser that the undo key leaves a draft alone while a button has the focus,
 * and that a text it brings back is not left selected.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { keepUndoInFocus } from './keepUndoInFocus';

keepUndoInFocus();

test('the undo key changes a draft only while the draft has the focus', async () => {
  await render(
    <>
      <textarea />
      <button type="button">Elsewhere</button>
    </>,
  );
  const draft = page.getByRole('textbox');
  const hear = vi.fn();
  await draft.click();
  await userEvent.keyboard('Buy milk');
  await page.getByRole('button').click();
  // Added after the typing, whose own events would count too. An undo stopped on its way down from
  // the document never gets here.
  draft.element().addEventListener('beforeinput', hear);
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(draft).toHaveValue('Buy milk');
  expect(hear).not.toHaveBeenCalled();

  await draft.click();
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(draft).toHaveValue('');
});

test('a deleted text that the undo key brings back goes on behind its end', async () => {
  await render(<textarea />);
  const draft = page.getByRole('textbox');
  await draft.click();
  await userEvent.keyboard('Buy milk{Control>}a{/Control}{Delete}{Control>}z{/Control}');
  await expect.element(draft).toHaveValue('Buy milk');
  // If the restored text were still selected, these letters would replace it and leave only "
  // now".
  await userEvent.keyboard(' now');
  await expect.element(draft).toHaveValue('Buy milk now');
});

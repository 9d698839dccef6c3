/*
 * Types a draft and presses undo twice: with the focus on a button the text must stay, and with
 * the focus back in the field it must go.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { keepUndoInFocus } from './keepUndoInFocus';

test('the undo key changes a draft only while the draft has the focus', async () => {
  keepUndoInFocus();
  await render(
    <>
      <textarea />
      <button type="button">Elsewhere</button>
    </>,
  );
  const draft = page.getByRole('textbox');
  await draft.click();
  await userEvent.keyboard('Buy milk');
  // Moves the focus out of the draft, which remains the field edited last.
  await page.getByRole('button').click();
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(draft).toHaveValue('Buy milk');

  await draft.click();
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(draft).toHaveValue('');
});

/*
 * Runs the board picker in a real browser against tasks and cards kept in storage. A small host
 * passes its state setter for the `task` field, and a spy called in its body records each render.
 * The tests type into that one field and then check the popup, the field's value and the stored
 * cards.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { readStoredItems } from '../../storage/board/storedItems';
import { writeStorageList } from '../../storage/writeStorageList';
import { useBoardReferencePicker } from './useBoardReferencePicker';

const draw = vi.fn();

function Task() {
  const [text, setText] = useState('');
  const { popup, handlers } = useBoardReferencePicker({ task: setText });
  draw();
  return (
    <div {...handlers}>
      {popup}
      <input data-board-mention="task" value={text} onChange={() => {}} />
    </div>
  );
}

const field = page.getByRole('textbox');
const option = (name: string) => page.getByRole('option', { name });

test('offers every stored task without rendering its host again', async () => {
  await render(<Task />);
  // Mounting has already called the spy, so from here on a call would mean that storing tasks
  // rendered the host.
  draw.mockClear();
  writeStorageList('nefo-tasks', [{ id: 1, text: 'Pack the tent' }]);
  writeStorageList('nefo-archived-tasks', [{ id: 2, text: 'Buy a tent' }]);
  expect(draw).not.toHaveBeenCalled();

  await field.click();
  await userEvent.keyboard('[[[[tent');
  await expect.element(option('BrainDump Pack the tent')).toBeVisible();
  await expect.element(option('BrainDump Buy a tent')).toHaveTextContent('Archived');
});

test('creates only one card for a name in capital and small letters', async () => {
  await render(<Task />);
  await field.click();
  await userEvent.keyboard('[[[[Tent');
  await option('Create and reference “Tent”').click();
  await expect.element(field).toHaveValue(`[Tent](tavrin://board/${readStoredItems()[0]?.id})`);

  await userEvent.keyboard(' [[[[tent');
  await expect.element(option('Tent')).toBeVisible();
  await page.getByRole('tab', { name: 'New' }).click();
  await userEvent.keyboard('{Enter}');
  // `\1` requires the second link to equal the first, id included, so "tent" must have led to the
  // card "Tent".
  await expect.element(field).toHaveValue(expect.stringMatching(/^(\[Tent\]\(\S+\)) \1$/));
  // `toMatchObject` compares the length of arrays too, so a second card would fail here.
  expect(readStoredItems()).toMatchObject([{ content: 'Tent', _boardSync: { version: 1 } }]);
});

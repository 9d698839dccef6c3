import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { takeDroppedTexts } from './takeDroppedTexts';

takeDroppedTexts();

test('a selected word can be dragged to another place, also where a row takes all drags', async () => {
  const take = (event: React.DragEvent) => event.preventDefault();
  await render(
    // biome-ignore lint/a11y/noStaticElementInteractions: it only takes what is dropped on it.
    <div onDragOver={take} onDrop={take}>
      <input defaultValue="tomorrow call" style={{ font: '20px monospace', width: '400px' }} />
    </div>,
  );
  const field = page.getByRole('textbox');
  const input = field.element() as HTMLInputElement;
  input.focus();
  input.setSelectionRange(0, 'tomorrow'.length);
  await userEvent.dragAndDrop(field, field, {
    sourcePosition: { x: 30, y: 12 },
    targetPosition: { x: 300, y: 12 },
  });
  // Browsers differ in what they do with the spaces beside the word.
  await expect.poll(() => input.value).toMatch(/^\s*call\s*tomorrow$/);
  await userEvent.keyboard('!');
  expect(input.value).toMatch(/tomorrow!$/);
});

/*
 * Checks in a real browser that the tools of a card header appear on hover and on keyboard focus.
 */
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Card } from './Card';
import { CardHeader } from './CardHeader';

test('tools are hidden until their card is hovered or the keyboard reaches them', async () => {
  const screen = await render(
    <>
      <h1>Elsewhere</h1>
      <Card>
        <CardHeader title="Notes">
          <button type="button">Archive</button>
        </CardHeader>
      </Card>
    </>,
  );
  // The button's parent is the element that fades, so the opacity is read there.
  const tools = screen.getByRole('button').element().parentElement;
  const elsewhere = screen.getByText('Elsewhere');

  await elsewhere.hover();
  await expect.element(tools).toHaveStyle({ opacity: '0' });
  await screen.getByText('Notes').hover();
  await expect.element(tools).toHaveStyle({ opacity: '1' });
  await elsewhere.hover();
  await expect.element(tools).toHaveStyle({ opacity: '0' });
  // The pointer still rests on the heading outside the card, so only the focus can show the tools
  // now.
  await userEvent.tab();
  await expect.element(tools).toHaveStyle({ opacity: '1' });
});

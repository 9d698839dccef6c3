import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { FloatingVideo } from '../boardProps';
import { usePlayStates } from '../state/usePlayStates';
import { FloatingPlayers } from './FloatingPlayers';
import { MediaCoordinatorProvider } from './MediaCoordinatorProvider';
import { useFloatingPlayers } from './useFloatingPlayers';

const video: FloatingVideo = {
  type: 'youtube',
  id: 'dQ-5_video1',
  content: '',
  shouldPlay: true,
  itemId: 7,
};

/** As a board holds them, with a card that opens each kind. */
function Board({ name }: { name: string }) {
  const { cardProps, players } = useFloatingPlayers(false);
  const plays = usePlayStates();
  const { setFloatingVideo, setFloatingMusic } = cardProps;
  return (
    <section aria-label={name}>
      <button type="button" onClick={() => setFloatingVideo(video)}>
        Float video
      </button>
      <button
        type="button"
        onClick={() => setFloatingVideo({ ...video, type: 'bilibili', id: 'BV1' })}
      >
        Float other video
      </button>
      <button
        type="button"
        onClick={() => setFloatingMusic({ provider: 'netease', itemId: 8, id: '5', type: 2 })}
      >
        Float music
      </button>
      <output>{plays.playStates.get(7) ? 'plays' : 'is still'}</output>
      <FloatingPlayers {...players} {...plays} />
    </section>
  );
}

const press = (name: string, board = 'Board') =>
  page.getByRole('region', { name: board }).getByRole('button', { name, exact: true }).click();
const find = (kind: string) => document.querySelector(`[data-edge-floating-media=${kind}]`);

test('a video floats over the page, and waits for a press at the next visit', async () => {
  const first = await render(<Board name="Board" />);
  await press('Float video');
  await expect.element(page.getByText('plays')).toBeVisible();
  const floating = page.elementLocator(find('video') as Element);
  await floating.hover();
  await floating.getByRole('button', { name: 'Pause' }).click();
  await expect.element(page.getByText('is still')).toBeVisible();
  await floating.getByRole('button', { name: 'Play' }).click();
  await expect.element(page.getByText('plays')).toBeVisible();

  await first.unmount();
  await render(<Board name="Board" />);
  await expect.poll(() => find('video')?.querySelector('iframe')).toBeNull();
  await page.getByRole('button', { name: 'Play' }).click();
  await expect.element(page.getByText('plays')).toBeVisible();
  await page.getByRole('button', { name: 'Back to List' }).click();
  expect(find('video')).toBeNull();
  await expect.element(page.getByText('is still')).toBeVisible();
});

test('a window has one piece of floating music, and it takes the turn from a video', async () => {
  await render(
    <MediaCoordinatorProvider>
      <Board name="Board" />
      <Board name="Preview" />
    </MediaCoordinatorProvider>,
  );
  await press('Float other video');
  await expect.poll(() => find('video')?.querySelector('iframe')).toBeTruthy();
  await press('Float music');
  await expect.poll(() => find('video')).toBeNull();
  await press('Float music', 'Preview');
  await expect
    .poll(() => document.querySelectorAll('[data-edge-floating-media=music]').length)
    .toBe(1);
  await userEvent.hover(find('music') as Element);
  await page.getByRole('button', { name: 'Back to List' }).click();
  expect(find('music')).toBeNull();
});

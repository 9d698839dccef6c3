/*
 * Mounts boards with floating players in a real browser and opens the players by buttons that
 * stand in for cards. A click calls a setter from `useFloatingPlayers`, whose state goes into
 * `FloatingPlayers`, while `usePlayStates` gives the text that tells whether item 7 plays. The
 * opened video is kept in local storage and so outlives its board, which the first test needs.
 * Each test ends with no video floating, so the next one doesn't find a record left behind.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { EdgeDockAnswer, EdgeDockState } from '../../bridge/edgeDock';
import { createFakeShell } from '../../bridge/fakeShell';
import type { FloatingVideo } from '../cardProps';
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

/** A board with its floating players, and a button in place of each card that opens one. */
function Board({ name }: { name: string }) {
  // `false` chooses local storage, and `null` makes this an ordinary board, even where a test
  // names it Preview.
  const { cardProps, players } = useFloatingPlayers(false, null);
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
/**
 * Searches the whole document, not one board, and gives null when no such player is open.
 */
const find = (kind: string) => document.querySelector(`[data-edge-floating-media=${kind}]`);

test('a video floats over the page, and does not start by itself at the next visit', async () => {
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
  // The new board reads the stored video but has opened none itself. `isOpenedHere` compares
  // undefined with 7 and is false, so nothing starts.
  await render(<Board name="Board" />);
  // Without a floating player the expression would be undefined, which is not null. So this also
  // proves that the player came back, only without a frame.
  await expect.poll(() => find('video')?.querySelector('iframe')).toBeNull();
  await page.getByRole('button', { name: 'Play' }).click();
  await expect.element(page.getByText('plays')).toBeVisible();
  await page.getByRole('button', { name: 'Back to List' }).click();
  expect(find('video')).toBeNull();
  await expect.element(page.getByText('is still')).toBeVisible();
});

test('a window has only one floating music player, which stops a video when it starts', async () => {
  await render(
    <MediaCoordinatorProvider>
      <Board name="Board" />
      <Board name="Preview" />
    </MediaCoordinatorProvider>,
  );
  await press('Float other video');
  // The frame must be there before the music starts, or the next check could not show that the
  // music ended a running video.
  await expect.poll(() => find('video')?.querySelector('iframe')).toBeTruthy();
  await press('Float music');
  await expect.poll(() => find('video')).toBeNull();
  // The second board's claim carries another owner, so the first board drops its music and one
  // player remains in the document.
  await press('Float music', 'Preview');
  await expect
    .poll(() => document.querySelectorAll('[data-edge-floating-media=music]').length)
    .toBe(1);
  await userEvent.hover(find('music') as Element);
  await page.getByRole('button', { name: 'Back to List' }).click();
  expect(find('music')).toBeNull();
});

test('players below the island tell the dock their place, so that the pointer reaches them', async () => {
  const address = location.href;
  // `useFloatingMediaOverlay` reads the address once, at its first render, so it has to be that of
  // the dock's panel before the board is mounted.
  history.replaceState(null, '', '/edge.html?surface=panel');
  onTestFinished(() => history.replaceState(null, '', address));
  const island = { side: 'top', islandSurfaceHeight: 40, islandViewportOffsetY: 0 };
  const dock = { ...island, railMode: 'collapsed', islandInset: 0, toolbarHeight: 68 };
  const shell = createFakeShell({
    'edge-dock:action': () => ({ success: true, ...dock }) as EdgeDockAnswer,
  });
  vi.stubGlobal('desktopBridge', shell.bridge);
  // Gives the rectangle of the last report. If its bounds are null, `??` falls back to the whole
  // payload, so a withdrawn place can be matched too.
  const heard = () => {
    const reports = shell.calls.flatMap(([, payload]) => Object(payload).bounds ?? payload);
    return reports.at(-1);
  };

  await render(<Board name="Board" />);
  await press('Float video');
  // In a window 414 wide, the width is 382, x is 16 and the height is 214.875, rounded to 215.
  // From 480 on, the size stays 448 by 252.
  const width = Math.min(480, innerWidth) - 32;
  const place = { x: (innerWidth - width) / 2, y: 52, width, height: Math.round((width * 9) / 16) };
  await expect.poll(heard).toEqual(place);

  // With the dock at the side, the player no longer lies below the island, so its place is
  // withdrawn although it stays open.
  shell.push('edge-dock:state', { ...dock, side: 'right' } as EdgeDockState);
  await expect.poll(heard).toMatchObject({ action: 'floating-media', bounds: null });
  shell.push('edge-dock:state', dock as EdgeDockState);
  await expect.poll(heard).toEqual(place);
  await userEvent.hover(find('video') as Element);
  await page.getByRole('button', { name: 'Back to List' }).click();
  // Closing the player runs the cleanup of its effect, which reports null.
  await expect.poll(heard).toMatchObject({ action: 'floating-media', bounds: null });
});

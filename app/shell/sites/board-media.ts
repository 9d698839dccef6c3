import type { BoardMediaToggleResult } from '../../src/bridge/edgeDock';
import { BILIBILI_PLAYER_ORIGIN, MUSIC_DOMAIN, parseUrl } from '../../src/records/media/mediaHosts';
import type { Clock, PageFrame, ShellPage, ShellWindow } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';
import {
  buildMediaScript,
  buildMusicScript,
  FIND_EMBEDS,
  type FoundEmbed,
  type FoundMedia,
  READ_MEDIA,
  READ_MUSIC,
  READ_PROGRESS,
} from './board-media-scripts';

/** A frame on a board, with everything in it that can be played. */
export type BoardMediaPlayer = { frame: PageFrame; address: string; media: BoardMediaEntry[] };
export type BoardMediaEntry = { available: true; playing: boolean } & (
  | FoundMedia
  | { provider: 'netease' }
);
export type BilibiliProgress = { currentTime: number; duration: number } | null;

type MediaWindows = ShellWindow | null | undefined | readonly (ShellWindow | null | undefined)[];

const LONGEST_READ_MS = 2000;
const LONGEST_START_MS = 5000;

/**
 * Reads and controls the players on boards. It asks the players themselves, since pages may be out
 * of date.
 */
export function createBoardMedia(clock: Clock) {
  /** Reads the players of one window or of several. A window that can't be read counts as having none. */
  async function readBoardMedia(win: MediaWindows): Promise<BoardMediaPlayer[]> {
    const windows = [...new Set([win].flat())];
    const players = windows.map((window) => readWindow(window).catch(() => []));
    return (await Promise.all(players)).flat();
  }

  async function readWindow(window: ShellWindow | null | undefined): Promise<BoardMediaPlayer[]> {
    if (!window || window.isDestroyed()) return [];
    const frames = (await findBoardEmbeds(window.page)).flat();
    const players = await Promise.all(frames.map(readPlayer));
    return players.filter(({ media }) => media.length);
  }

  async function readPlayer(frame: PageFrame): Promise<BoardMediaPlayer> {
    const address = frame.getAddress();
    const isMusic = isNetEasePlayer(address);
    const found = await ask(frame, isMusic ? READ_MUSIC : READ_MEDIA);
    return { frame, address, media: isMusic ? toMusicEntry(found) : toMediaEntries(found) };
  }

  /**
   * Pauses everything that plays. If nothing does, resumes the player in the preferred frame, or
   * else the last one. Answers what the players do afterwards, not what they were told.
   */
  async function toggleBoardMedia(
    win: MediaWindows,
    preferredFrame?: unknown,
  ): Promise<BoardMediaToggleResult> {
    const players = await readBoardMedia(win);
    const playing = players.filter(isPlaying);
    const shouldPlay = !playing.length;
    const preferred = players.find(({ frame }) => frame.handle === preferredFrame);
    const targets = shouldPlay ? [preferred ?? players.at(-1)] : playing;
    const outcomes = await Promise.all(targets.map((player) => change(player, shouldPlay)));

    const after = await readBoardMedia(win);
    const available = after.length > 0;
    const isPlayingNow = after.some(isPlaying);
    const success = available && isPlayingNow === shouldPlay && !outcomes.includes(false);
    return { success, available, playing: isPlayingNow };
  }

  async function change(player: BoardMediaPlayer | undefined, shouldPlay: boolean) {
    // The frame shows another page by now, which must not get what was meant for the first one.
    if (!player || player.frame.getAddress() !== player.address) return false;
    const found = player.media.filter((entry) => 'index' in entry);
    const entries = shouldPlay ? found.slice(-1) : found.filter(({ playing }) => playing);
    const order = { shouldPlay, longestMs: LONGEST_START_MS };
    const script = found.length ? buildMediaScript({ ...order, entries }) : buildMusicScript(order);
    return (await ask(player.frame, script, true)) === true;
  }

  /**
   * How far the player of a video is, on the page that asks. `instanceId` tells two players of the
   * same video apart.
   */
  async function readBilibiliProgress(
    contents: ShellPage,
    videoId: unknown,
    instanceId?: unknown,
  ): Promise<BilibiliProgress> {
    if (typeof videoId !== 'string' || !/^(bv\w+|av\d+)$/i.test(videoId)) return null;
    const embeds = await findBoardEmbeds(contents);
    const asked = embeds.filter(([embed]) => isPlayerOf(embed, videoId, instanceId));
    for (const frame of asked.flat()) {
      const { currentTime, duration } = Object(await ask(frame, READ_PROGRESS));
      if (Number.isFinite(currentTime) && Number.isFinite(duration)) {
        return { currentTime, duration };
      }
    }
    return null;
  }

  /** The frames that stand on a board, each with all frames within it. No script runs in any other frame. */
  async function findBoardEmbeds(page: ShellPage): Promise<PageFrame[][]> {
    // Most pages embed nothing, and then no script has to run.
    const embeds = page.embeds();
    if (!embeds.length) return [];
    const found = (await ask(page, FIND_EMBEDS)) as FoundEmbed[] | undefined;
    if (!found) return [];
    // Several frames may have the same address. If all of them were found, they are told apart by
    // their order.
    return embeds.filter(([embed]) => {
      const address = embed?.getAddress();
      const alike = embeds.filter(([other]) => other?.getAddress() === address);
      const foundAlike = found.filter(({ source }) => source === address);
      const place = alike.findIndex(([other]) => other === embed);
      return foundAlike.length === alike.length && foundAlike[place]?.isOnBoard;
    });
  }

  /** Runs a script. Answers undefined if that fails, and also if the page hangs or has gone. */
  function ask(place: Pick<PageFrame, 'run'>, script: string, isForUser = false): Promise<unknown> {
    return waitForFirst((settle) => {
      const giveUp = () => settle(undefined);
      place.run(script, { isForUser }).then(settle, giveUp);
      return [clock.after(LONGEST_READ_MS + (isForUser ? LONGEST_START_MS : 0), giveUp)];
    });
  }

  return { readBoardMedia, toggleBoardMedia, readBilibiliProgress };
}

export const isPlaying = ({ media }: BoardMediaPlayer): boolean =>
  media.some(({ playing }) => playing);

function isNetEasePlayer(address: string): boolean {
  const url = parseUrl(address);
  return url?.host === MUSIC_DOMAIN && url.pathname === '/outchain/player';
}

function isPlayerOf(embed: PageFrame | undefined, videoId: string, instanceId: unknown): boolean {
  const url = parseUrl(embed?.getAddress());
  if (url?.origin !== BILIBILI_PLAYER_ORIGIN) return false;
  const query = url.searchParams;
  if (instanceId && query.get('tavrin_instance') !== instanceId) return false;
  return query.get('bvid') === videoId || query.get('aid') === videoId.replace(/^av/i, '');
}

// The answers come from pages of other sites, and may be anything.
function toMediaEntries(found: unknown): BoardMediaEntry[] {
  if (!Array.isArray(found)) return [];
  return found.map(Object).map(({ index, source, playing }) => ({
    available: true,
    index: Number(index),
    source: String(source),
    playing: playing === true,
  }));
}

const toMusicEntry = (found: unknown): BoardMediaEntry[] =>
  found ? [{ available: true, provider: 'netease', playing: Object(found).playing === true }] : [];

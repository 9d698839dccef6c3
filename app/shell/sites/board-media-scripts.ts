/**
 * Scripts by which the shell reads and controls the players on a board. They run in the page and in
 * its frames. Only the text of a function gets there, so none refers to anything outside of itself.
 */

/** A `video` or `audio` element. `index` is its place among those of its document. */
export type FoundMedia = { index: number; source: string; playing: boolean };
type MediaOrder = { entries: FoundMedia[]; shouldPlay: boolean; longestMs: number };

/** A frame of a page. The frames are listed in the order of `window[0]`, `window[1]` and so on. */
export type FoundEmbed = { source: string; isOnBoard: boolean };

export const FIND_EMBEDS = `(${findEmbeds})()`;
export const READ_MEDIA = `(${readMedia})()`;
export const READ_MUSIC = `(${readMusic})()`;
export const READ_PROGRESS = `(${readProgress})()`;

/** Both scripts answer whether every player does now what it was told. */
export const buildMediaScript = (order: MediaOrder) => `(${changeMedia})(${toLiteral(order)})`;
export const buildMusicScript = (order: Omit<MediaOrder, 'entries'>) =>
  `(${changeMusic})(${toLiteral(order)}, ${readMusic})`;

/** Writes a value as a JSON text within a string literal, so that no text of another site can become code. */
const toLiteral = (value: unknown) => `JSON.parse(${JSON.stringify(JSON.stringify(value))})`;

function findEmbeds(): FoundEmbed[] {
  const BOARDS = '[data-board-media-surface], [data-module="board"], [data-edge-floating-media]';
  const frames = [...document.querySelectorAll('iframe')];
  return Array.from({ length: window.length }, (_, index) => {
    const frame = frames.find(({ contentWindow }) => contentWindow === window[index]);
    const source = frame?.hasAttribute('srcdoc') ? 'about:srcdoc' : (frame?.src ?? '');
    return { source, isOnBoard: Boolean(frame?.closest(BOARDS)) };
  });
}

function readMedia(): FoundMedia[] {
  const elements = [...document.querySelectorAll<HTMLMediaElement>('video, audio')];
  return elements.flatMap((element, index) => {
    const source = element.currentSrc || element.src;
    const playing = !element.paused && !element.ended;
    return source || element.srcObject ? [{ index, source, playing }] : [];
  });
}

/**
 * The music service has no element that plays, so its buttons tell: it shows only the one that can
 * be pressed.
 */
function readMusic(): { playing: boolean } | null {
  const [play, pause] = ['play', 'pause'].map((action) =>
    document.querySelector(`#player [data-action="${action}"]`),
  );
  if (!play || !pause) return null;
  const isHidden = (button: Element) => button.classList.contains('f-hide');
  return { playing: isHidden(play) && !isHidden(pause) };
}

function readProgress(): { currentTime: number; duration: number } | null {
  const video = document.querySelector('video');
  if (!video?.readyState) return null;
  const { currentTime, duration } = video;
  return { currentTime, duration: Number.isFinite(duration) ? duration : 0 };
}

async function changeMedia({ entries, shouldPlay, longestMs }: MediaOrder): Promise<boolean> {
  const elements = document.querySelectorAll<HTMLMediaElement>('video, audio');
  for (const { index, source } of entries) {
    const element = elements[index];
    if (!element || (element.currentSrc || element.src) !== source) return false;
    if (!shouldPlay) {
      element.pause();
      continue;
    }
    const isLate = new Promise((resolve) => setTimeout(resolve, longestMs, true));
    const hasFailed = await Promise.race([element.play(), isLate]).catch(() => true);
    if (hasFailed) {
      element.pause();
      return false;
    }
  }
  return true;
}

async function changeMusic(
  { shouldPlay, longestMs }: Omit<MediaOrder, 'entries'>,
  read: typeof readMusic,
): Promise<boolean> {
  const action = shouldPlay ? 'play' : 'pause';
  const button = document.querySelector<HTMLElement>(`#player [data-action="${action}"]`);
  if (!button || button.classList.contains('f-hide')) return false;
  button.click();
  const end = performance.now() + longestMs;
  let state = read();
  while (state && state.playing !== shouldPlay && performance.now() < end) {
    await new Promise((resolve) => setTimeout(resolve, 50));
    state = read();
  }
  return state?.playing === shouldPlay;
}

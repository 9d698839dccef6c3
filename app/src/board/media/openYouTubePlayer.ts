import { EMBED_SCRIPTS, YOUTUBE_ORIGIN } from '../../records/media/mediaHosts';
import type { VideoProgress } from '../cardProps';
import { loadScript } from './loadScript';

type YouTubeOptions = {
  videoId: string;
  startTime: number;
  isPaused: boolean;
  onPlayStateChange: (isPlaying: boolean) => void;
  onProgress: (progress: VideoProgress) => void;
  onError: (code: number | string) => void;
};

export type OpenPlayer = ReturnType<typeof openYouTubePlayer>;

/** Plays a video in the given element, into which the video site's script puts a frame. */
export function openYouTubePlayer(
  place: HTMLElement,
  { videoId, startTime, isPaused, onPlayStateChange, onProgress, onError }: YouTubeOptions,
) {
  let player: YouTubeControls | undefined;
  let timer: ReturnType<typeof setInterval> | undefined;
  let isOver = false;
  let hasPlayed = false;
  /**
   * Whether the player shall be paused. It is kept, since a player that isn't ready yet ignores
   * commands.
   */
  let isHeld = isPaused;

  loadApi().then(
    ({ Player }) => {
      if (isOver) return;
      const element = document.createElement('div');
      place.replaceChildren(element);
      player = new Player(element, {
        width: '100%',
        height: '100%',
        videoId,
        host: YOUTUBE_ORIGIN,
        playerVars: {
          playsinline: 1,
          autoplay: isHeld ? 0 : 1,
          start: Math.floor(startTime),
          origin: window.location.origin,
          enablejsapi: 1,
        },
        events: {
          onReady: () => isHeld && ask('pauseVideo'),
          onStateChange: ({ data }) => follow(data === PLAYING),
          onError: ({ data }) => fail(data),
        },
      });
    },
    () => fail('network'),
  );

  return {
    setPaused(paused: boolean) {
      isHeld = paused;
      ask(paused ? 'pauseVideo' : 'playVideo');
    },
    setRate: (rate: number) => ask('setPlaybackRate', rate),
    close,
  };

  function follow(isPlaying: boolean) {
    if (isOver) return;
    clearInterval(timer);
    hasPlayed ||= isPlaying;
    if (isPlaying) timer = setInterval(tellProgress, 1000);
    else tellProgress();
    onPlayStateChange(isPlaying);
  }

  function fail(code: number | string) {
    if (isOver) return;
    console.warn('The video cannot be played:', code);
    close();
    onPlayStateChange(false);
    onError(code);
  }

  function close() {
    if (isOver) return;
    tellProgress();
    isOver = true;
    clearInterval(timer);
    ask('destroy');
    place.replaceChildren();
  }

  function tellProgress() {
    // Before it has played, the player reports 0, which would replace the stored position.
    const currentTime = hasPlayed && ask('getCurrentTime');
    if (typeof currentTime !== 'number') return;
    onProgress({ currentTime, duration: Number(ask('getDuration')) || 0 });
  }

  function ask(operation: Exclude<keyof YouTubeControls, 'setPlaybackRate'>): unknown;
  function ask(operation: 'setPlaybackRate', rate: number): unknown;
  function ask(operation: keyof YouTubeControls, rate = 1): unknown {
    try {
      return player?.[operation]?.(rate);
    } catch (error) {
      console.warn('The video did not answer:', error);
    }
  }
}

const PLAYING = 1;

/** The part of the script's interface that players use. */
type YouTubeApi = {
  Player: new (
    place: HTMLElement,
    options: {
      width: string;
      height: string;
      videoId: string;
      host: string;
      playerVars: Record<string, string | number>;
      events: {
        onReady: () => void;
        onStateChange: (event: { data: number }) => void;
        onError: (event: { data: number }) => void;
      };
    },
  ) => YouTubeControls;
};

/** All functions but `destroy` are missing until the player is ready. */
type YouTubeControls = Partial<
  Record<'destroy' | 'playVideo' | 'pauseVideo', () => void> &
    Record<'getCurrentTime' | 'getDuration', () => number> &
    Record<'setPlaybackRate', (rate: number) => void>
>;

declare global {
  interface Window {
    YT?: Partial<YouTubeApi>;
    onYouTubeIframeAPIReady?: () => void;
  }
}

/** The script calls a global function when it is ready. Other players may wait for the same call. */
function loadApi(): Promise<YouTubeApi> {
  if (window.YT?.Player) return Promise.resolve(window.YT as YouTubeApi);
  return new Promise((resolve, reject) => {
    const others = window.onYouTubeIframeAPIReady;
    window.onYouTubeIframeAPIReady = () => {
      others?.();
      resolve(window.YT as YouTubeApi);
    };
    loadScript(EMBED_SCRIPTS.youtube).addEventListener('error', reject);
  });
}

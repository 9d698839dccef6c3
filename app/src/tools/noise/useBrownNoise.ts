import { useEffect, useState } from 'react';
import { openAudio } from '../../services/openAudio';
import { startBrownNoise } from './startBrownNoise';

const FADE_OUT = 0.5;

/** Plays as long as its screen is there. While it fades out it still counts as playing. */
export function useBrownNoise() {
  const [isPlaying, setPlaying] = useState(false);
  const [player] = useState(createPlayer);
  useEffect(() => player.close, [player]);

  return {
    isPlaying,
    toggle() {
      if (isPlaying) player.stop(() => setPlaying(false));
      else setPlaying(player.start());
    },
  };
}

function createPlayer() {
  let audio: ReturnType<typeof openAudio> | undefined;
  let fadeOut: ReturnType<typeof startBrownNoise> | undefined;

  return {
    /** Answers whether it plays. */
    start(): boolean {
      if (!window.AudioContext) return false;
      try {
        audio ??= openAudio('playback');
        void audio.context.resume();
        fadeOut = startBrownNoise(audio.output);
        return true;
      } catch (error) {
        console.error('Noise error:', error);
        return false;
      }
    },
    stop(onEnd: () => void) {
      // What fades already is left to it.
      if (!fadeOut) return;
      fadeOut(FADE_OUT);
      fadeOut = undefined;
      setTimeout(() => {
        // An idle context would keep the sound device busy.
        void audio?.context.suspend();
        onEnd();
      }, FADE_OUT * 1000);
    },
    close() {
      audio?.close();
      audio = undefined;
    },
  };
}

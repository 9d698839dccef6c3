import { useEffect, useState } from 'react';
import { openAudio } from '../../services/openAudio';
import { startBrownNoise } from './startBrownNoise';

const FADE_OUT = 0.5;

/** Noise that ends when the component is removed. While it fades out, it still counts as playing. */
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
    /** Returns whether the noise plays. */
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
      // It fades out already.
      if (!fadeOut) return;
      fadeOut(FADE_OUT);
      fadeOut = undefined;
      setTimeout(() => {
        // A running audio context keeps the sound device busy, even in silence.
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

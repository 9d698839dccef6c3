import { afterFirstScreen } from './afterFirstScreen';

const FADE_MS = 20;

// Asked for its devices, a browser starts its audio beside the page. Left to the first sound, that
// would hold up the page for as long as it takes.
afterFirstScreen.then(() => navigator.mediaDevices?.enumerateDevices()).catch(() => {});

/**
 * Whatever sounds here goes through `output`, so that it can be silenced as a whole. Long sounds
 * need not begin at once, and as `playback` they cost the machine half as much.
 */
export function openAudio(latencyHint: AudioContextLatencyCategory) {
  const context = new AudioContext({ latencyHint });
  const output = new GainNode(context);
  output.connect(context.destination);

  return {
    context,
    output,
    /** Cut off in the middle of a wave, a sound would end in a crack. */
    close() {
      output.gain.setValueAtTime(1, context.currentTime);
      output.gain.linearRampToValueAtTime(0, context.currentTime + FADE_MS / 1000);
      setTimeout(async () => {
        try {
          await context.close();
        } catch (error) {
          console.error('Audio close error:', error);
        }
      }, 2 * FADE_MS);
    },
  };
}

import { afterFirstScreen } from './afterFirstScreen';

const FADE_MS = 20;

// This question makes the browser start its audio system in the background. Otherwise the first
// sound would block the page while it starts.
afterFirstScreen()
  .then(() => navigator.mediaDevices?.enumerateDevices())
  .catch(() => {});

/**
 * Opens the audio device. All sounds go through `output`, so that they can be silenced together.
 * Long sounds use `playback`: it starts later, but needs half as much of the processor.
 */
export function openAudio(latencyHint: AudioContextLatencyCategory) {
  const context = new AudioContext({ latencyHint });
  const output = new GainNode(context);
  output.connect(context.destination);

  return {
    context,
    output,
    /** Fades out first, since a sound that is cut off ends with an audible click. */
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

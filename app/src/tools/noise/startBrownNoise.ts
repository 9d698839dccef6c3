const PEAK = 0.15;
const FADE_IN = 1;
const LOOP_SECONDS = 5;

/** Starts noise that fades in. Returns a function that fades it out within a number of seconds. */
export function startBrownNoise(output: AudioNode): (seconds: number) => void {
  const { context } = output;
  const noise = new AudioBufferSourceNode(context, { buffer: createNoise(context), loop: true });
  const level = new GainNode(context, { gain: 0 });
  noise.connect(level).connect(output);

  const startedAt = context.currentTime;
  level.gain.setValueAtTime(0, startedAt);
  level.gain.linearRampToValueAtTime(PEAK, startedAt + FADE_IN);
  noise.start();

  return (seconds) => {
    const now = context.currentTime;
    // A ramp starts from the last scheduled value, so the present volume must be set first.
    level.gain.cancelScheduledValues(now);
    level.gain.setValueAtTime(PEAK * Math.min(1, (now - startedAt) / FADE_IN), now);
    level.gain.linearRampToValueAtTime(0, now + seconds);
    noise.stop(now + seconds);
  };
}

function createNoise(context: BaseAudioContext): AudioBuffer {
  const { sampleRate } = context;
  const buffer = context.createBuffer(1, sampleRate * LOOP_SECONDS, sampleRate);
  const white = new Float32Array(buffer.length).map(() => Math.random() * 2 - 1);
  let level = 0;
  const toBrown = (sample: number) => {
    level = (level + 0.02 * sample) / 1.02;
    return Math.max(-1, Math.min(1, 3.5 * level));
  };
  // The first pass only finds the level at the end of the loop. Starting there avoids an audible jump.
  white.forEach(toBrown);
  buffer.copyToChannel(white.map(toBrown), 0);
  return buffer;
}

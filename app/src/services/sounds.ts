export type SoundName = keyof typeof VOICES | 'tick' | 'tickLoop';

export type Sound = {
  name: SoundName;
  volume: number;
  /** The length of a breathing tone in seconds. */
  length?: number;
  /** When the sound was requested, as a time of the audio context. */
  askedAt: number;
};

/** Plays a sound. The repeated tick never ends by itself, so it returns a function that stops it. */
export function startSound(output: AudioNode, sound: Sound): (() => void) | undefined {
  const { name, volume, length } = sound;
  if (name === 'tick' || name === 'tickLoop') return startTick(output, sound);
  for (const note of VOICES[name](length)) playNote(output, note, volume);
}

type Curve = 'linear' | 'exponential';

/** `pitch` is in hertz, and times are in seconds. `by` and `swell` are fractions of `length`. */
type Note = {
  pitch: number;
  length: number;
  delay?: number;
  wave?: OscillatorType;
  peak?: number;
  /** The second pitch, the curve that leads to it, and when it is reached. */
  to?: number;
  glide?: Curve;
  by?: number;
  /** How long the note takes to reach its peak. Without this, it starts at the peak. */
  swell?: number;
  fade?: Curve;
};

const deduct = (): Note[] => [
  { pitch: 150, length: 0.3, wave: 'sawtooth', peak: 0.05 },
  { pitch: 150, to: 50, length: 0.3, peak: 0.05, fade: 'linear' },
];

const VOICES = {
  success: () => [
    { pitch: 523.25, length: 0.6 },
    { pitch: 659.25, length: 0.6, delay: 0.05 },
    { pitch: 783.99, length: 0.8, delay: 0.1 },
    { pitch: 1046.5, length: 0.3, delay: 0.15, wave: 'triangle', peak: 0.05 },
  ],
  complete: () => [
    { pitch: 440, length: 0.4, wave: 'triangle' },
    { pitch: 660, length: 0.5, delay: 0.05, peak: 0.08 },
  ],
  click: () => [{ pitch: between(900, 1100), length: 0.1, peak: 0.03 }],
  delete: deduct,
  deduct,
  recharge: () => [
    { pitch: 200, to: 800, glide: 'exponential', length: 0.4, peak: 0.05, fade: 'linear' },
  ],
  switch: () => [{ pitch: between(575, 625), length: 0.1, peak: 0.02 }],
  error: () => [
    { pitch: 150, length: 0.2, wave: 'sawtooth', peak: 0.05 },
    { pitch: 100, length: 0.2, delay: 0.05, wave: 'sawtooth', peak: 0.05 },
  ],
  levelup: () => [
    { pitch: 440, length: 0.4, wave: 'square', peak: 0.03 },
    { pitch: 554, length: 0.4, delay: 0.1, wave: 'square', peak: 0.03 },
    { pitch: 659, length: 0.4, delay: 0.2, wave: 'square', peak: 0.03 },
    { pitch: 880, length: 0.4, delay: 0.3, wave: 'square', peak: 0.03 },
  ],
  pop: () => {
    const pitch = between(600, 700);
    return [{ pitch, to: pitch + 600, glide: 'exponential', length: 0.1, peak: 0.05 }];
  },
  save: () => [
    { pitch: 800, length: 0.2, peak: 0.05 },
    { pitch: 1200, length: 0.4, delay: 0.05, peak: 0.05 },
  ],
  breathIn: (length = 3.5) => [
    { pitch: 220, to: 330, by: 0.85, length, wave: 'triangle', peak: 0.05, swell: 0.3 },
  ],
  breathInShort: (length = 1) => [
    {
      pitch: 330,
      to: 460,
      glide: 'exponential',
      by: 0.9,
      length,
      wave: 'triangle',
      peak: 0.06,
      swell: 0.2,
    },
  ],
  breathOut: (length = 4.5) => [{ pitch: 330, to: 160, by: 0.9, length, peak: 0.05, swell: 0.2 }],
  bell: () => [{ pitch: 880, length: 2, peak: 0.05 }],
  digital: () => [{ pitch: 880, length: 0.1, wave: 'square', peak: 0.02 }],
  bird: () => [{ pitch: 1200, length: 0.2, peak: 0.02 }],
} satisfies Record<string, (length?: number) => Note[]>;

const between = (low: number, high: number) => low + Math.random() * (high - low);

function playNote(output: AudioNode, note: Note, volume: number) {
  const { context } = output;
  const { pitch, to = pitch, glide = 'linear', by = 1, length, delay = 0, swell = 0 } = note;
  const { wave = 'sine', peak = 0.1, fade = swell ? 'linear' : 'exponential' } = note;
  const start = context.currentTime + delay;
  const end = start + length;

  const tone = new OscillatorNode(context, { type: wave });
  tone.frequency.setValueAtTime(pitch, start);
  tone.frequency[`${glide}RampToValueAtTime`](to, start + length * by);

  const envelope = new GainNode(context);
  envelope.gain.setValueAtTime(swell ? 0 : peak * volume, start);
  envelope.gain.linearRampToValueAtTime(peak * volume, start + length * swell);
  envelope.gain[`${fade}RampToValueAtTime`](swell ? 0 : INAUDIBLE, end);

  tone.connect(envelope).connect(output);
  tone.start(start);
  tone.stop(end + 0.1);
}

// An exponential fade can't end at zero.
const INAUDIBLE = 0.001;

const FADE = 0.004;

function startTick(output: AudioNode, { name, volume, askedAt }: Sound) {
  const { context } = output;
  const isLoop = name === 'tickLoop';
  const tick = new AudioBufferSourceNode(context, { buffer: createTick(context), loop: isLoop });
  const level = new GainNode(context, { gain: Math.min(volume, 1) });
  tick.connect(level).connect(output);
  // The first tick comes after the first full second, so a loop that is stopped at once is silent.
  tick.start(Math.max(context.currentTime + FADE, askedAt + (isLoop ? 1 : 0)));
  if (!isLoop) return;
  return () => {
    // A tick that is cut off abruptly would end with an audible click.
    const end = context.currentTime + FADE;
    level.gain.setValueAtTime(level.gain.value, context.currentTime);
    level.gain.linearRampToValueAtTime(0, end);
    tick.stop(end);
  };
}

/** A short knock followed by silence, one second in all, so that a loop ticks once a second. */
export function createTick(context: BaseAudioContext): AudioBuffer {
  const { sampleRate } = context;
  const buffer = context.createBuffer(1, sampleRate, sampleRate);
  const knock = Float32Array.from({ length: sampleRate / 20 }, (_, sample) =>
    knockAt(sample / sampleRate),
  );
  buffer.copyToChannel(knock, 0);
  return buffer;
}

function knockAt(time: number): number {
  return TICK_PARTIALS.reduce(
    (sum, { pitch, decay, peak }) =>
      sum + peak * Math.sin(2 * Math.PI * pitch * time) * Math.exp(-time / decay),
    0,
  );
}

const TICK_PARTIALS = [
  { pitch: 2100, decay: 0.004, peak: 0.2 },
  { pitch: 4700, decay: 0.002, peak: 0.14 },
  { pitch: 7300, decay: 0.001, peak: 0.1 },
];

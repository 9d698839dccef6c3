/*
 * Holds the breathing patterns as plain data for the picker, the orb and the timer. The length of
 * a step sets the timer in `useBreathing`, the length passed with its tone and the orb's
 * transition, so one number keeps the three together. `satisfies` checks each entry against
 * `BreathPattern` but keeps the literal keys.
 */
import type { ParseKeys } from 'i18next';
import { ActivityIcon, type LucideIcon, MoonIcon, SquareIcon, WindIcon } from 'lucide-react';

export type BreathStep = {
  type: 'inhale' | 'inhale-short' | 'hold' | 'exhale';
  /**
   * Fractions are fine: 5.5 becomes a timer of 5500 ms and a transition of 5.5s.
   */
  seconds: number;
  /** The size of the orb at the end of the step. */
  scale: number;
  /**
   * Without it, `Orb` uses ease-in-out. `moveInSteps` also reads the easing to know where the
   * movement is fastest, which for ease-out is the start.
   */
  easing?: 'ease-out';
};

export type BreathPattern = {
  /**
   * Also the React key in the picker's list, so no two patterns may share it.
   */
  name: ParseKeys;
  /** A short text on when the pattern helps. */
  scenario: ParseKeys;
  Icon: LucideIcon;
  /** The card's gradient and shadow. */
  look: string;
  /**
   * Repeated in rounds, as `useBreathing` takes its count modulo the length: with three steps,
   * count 3 is the first again. A hold repeats the scale of the step before it, so the orb stands
   * still.
   */
  steps: readonly BreathStep[];
};

/** The patterns in the order in which the list shows them. */
export const BREATH_PATTERNS = {
  '478': {
    name: 'breathOrb.pattern478',
    scenario: 'breathOrb.pattern478Scenario',
    Icon: MoonIcon,
    look: 'from-indigo-400 to-blue-500 shadow-indigo-500/20',
    steps: [
      { type: 'inhale', seconds: 4, scale: 1.3 },
      { type: 'hold', seconds: 7, scale: 1.3 },
      { type: 'exhale', seconds: 8, scale: 0.7 },
    ],
  },
  box: {
    name: 'breathOrb.patternBox',
    scenario: 'breathOrb.patternBoxScenario',
    Icon: SquareIcon,
    look: 'from-sky-400 to-blue-500 shadow-blue-500/20',
    steps: [
      { type: 'inhale', seconds: 4, scale: 1.3 },
      { type: 'hold', seconds: 4, scale: 1.3 },
      { type: 'exhale', seconds: 4, scale: 0.7 },
      { type: 'hold', seconds: 4, scale: 0.7 },
    ],
  },
  sigh: {
    name: 'breathOrb.patternSigh',
    scenario: 'breathOrb.patternSighScenario',
    Icon: WindIcon,
    look: 'from-emerald-400 to-teal-500 shadow-teal-500/20',
    steps: [
      { type: 'inhale', seconds: 2, scale: 1.2, easing: 'ease-out' },
      { type: 'inhale-short', seconds: 1, scale: 1.35, easing: 'ease-out' },
      { type: 'exhale', seconds: 6, scale: 0.7 },
    ],
  },
  coherent: {
    name: 'breathOrb.patternCoherent',
    scenario: 'breathOrb.patternCoherentScenario',
    Icon: ActivityIcon,
    look: 'from-cyan-400 to-sky-500 shadow-cyan-500/20',
    steps: [
      { type: 'inhale', seconds: 5.5, scale: 1.3 },
      { type: 'exhale', seconds: 5.5, scale: 0.7 },
    ],
  },
} satisfies Record<string, BreathPattern>;

export const STEP_TEXTS = {
  inhale: 'breathOrb.inhale',
  'inhale-short': 'breathOrb.inhale',
  hold: 'breathOrb.hold',
  exhale: 'breathOrb.exhale',
} as const;

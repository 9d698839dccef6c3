/**
 * The two pages on which each release is told: on the left in everyday words, on the right as a precise
 * list.
 */
export const READING_MODES = [
  {
    mode: 'nefo',
    label: 'common.changelogScenarios',
    voice: 'changelog-hand',
    page: 'changelog-paper-left',
  },
  {
    mode: 'agent',
    label: 'common.changelogFormal',
    voice: 'changelog-pixel',
    page: 'changelog-paper-right',
  },
] as const;

export type ReadingMode = (typeof READING_MODES)[number]['mode'];

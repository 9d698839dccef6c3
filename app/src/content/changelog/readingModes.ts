/** A release is told twice: on the left page in everyday words, on the right one as a precise list. */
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

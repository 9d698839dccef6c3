/**
 * Sets the order of the picker's tabs and steps through them in a circle.
 */
export const REFERENCE_PICKER_TABS = ['board', 'task', 'create'] as const;

export type ReferencePickerTab = (typeof REFERENCE_PICKER_TABS)[number];

export function getNextPickerTab(tab: ReferencePickerTab, backwards = false): ReferencePickerTab {
  const next = REFERENCE_PICKER_TABS.indexOf(tab) + (backwards ? -1 : 1);
  // Back from 'board', `at(-1)` gives 'create'; onwards from 'create', 3 % 3 is 0.
  return REFERENCE_PICKER_TABS.at(next % REFERENCE_PICKER_TABS.length) ?? tab;
}

/** The names are the same in every language. */
export const SOURCE_NAMES = { board: 'Board', task: 'BrainDump' };

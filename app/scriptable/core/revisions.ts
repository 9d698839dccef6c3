/** The newest version of each script and shortcut. An older one on a phone offers the update. */
export const REVISIONS = {
  shortcutBoard: 1,
  shortcutBrainDump: 1,
  scriptableBoard: 4,
  scriptableBrainDump: 3,
};

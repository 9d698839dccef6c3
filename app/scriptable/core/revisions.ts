/** The newest revision of each client for the phone. A script that finds a greater one offers it. */
export const REVISIONS = {
  shortcutBoard: 1,
  shortcutBrainDump: 1,
  scriptableBoard: 4,
  scriptableBrainDump: 3,
};

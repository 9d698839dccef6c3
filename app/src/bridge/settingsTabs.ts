/** The tabs of the desktop application's settings window. */
export const SETTINGS_TABS = ['general', 'shortcuts', 'mcp'] as const;

export type SettingsTab = (typeof SETTINGS_TABS)[number];

export const isSettingsTab = (tab: unknown): tab is SettingsTab =>
  SETTINGS_TABS.some((known) => known === tab);

/*
 * Lays out the settings window: a heading, the tabs and one panel for each tab. `useSettings` is
 * called once here, and its result goes down to every panel, so they all see the same state. The
 * open tab is kept in storage by `useActiveTab`, and both the user and the desktop application
 * change it through the same function.
 */
import { Activity, useCallback, useEffect } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import { isSettingsTab, SETTINGS_TABS, type SettingsTab } from '../../bridge/settingsTabs';
import { useStickyState } from '../../hooks/useStickyState';
import { useTheme } from '../../hooks/useTheme';
import { ScrollArea } from '../../ui/ScrollArea';
import { Tabs } from '../../ui/Tabs';
import { GeneralPanel } from './GeneralPanel';
import { IntegrationsPanel } from './IntegrationsPanel';
import { ShortcutsPanel } from './ShortcutsPanel';
import { useSettings } from './useSettings';

/**
 * Needs an entry for each value in `SETTINGS_TABS`, because the page renders a panel for all of
 * them, not just the open one.
 */
const PANELS = { general: GeneralPanel, shortcuts: ShortcutsPanel, mcp: IntegrationsPanel };

export function Settings() {
  const [theme] = useStickyState('light', 'nefo-darkmode-v3');
  useTheme(theme);
  const settings = useSettings();
  const [activeTab, setActiveTab] = useActiveTab();
  const { copy } = settings;

  return (
    <div className="flex h-dvh flex-col">
      {/* On macOS the window has no title bar, so this area moves the window. */}
      <div className="h-18 shrink-0 [-webkit-app-region:drag]" />
      <header className="mx-auto w-full max-w-270 px-6">
        <h1 className="font-semibold text-2xl">{copy.pageTitle}</h1>
        <p className="mt-1 mb-5 text-muted">{copy.pageSubtitle}</p>
        <Tabs
          id="settings"
          label={copy.pageTitle}
          value={activeTab}
          onChange={setActiveTab}
          tabs={SETTINGS_TABS.map((tab) => ({ value: tab, label: copy.tabs[tab] }))}
        />
      </header>
      {SETTINGS_TABS.map((tab) => {
        // The panel itself waits until `settingsState` is defined, so its hooks first run with an
        // answer at hand.
        const Panel = PANELS[tab];
        return (
          // A hidden tab keeps what was typed in it, and its effects stop until it is shown again.
          <Activity key={tab} mode={tab === activeTab ? 'visible' : 'hidden'}>
            <ScrollArea as="main" className="min-h-0 flex-1">
              <section
                role="tabpanel"
                id={`settings-${tab}-panel`}
                aria-labelledby={`settings-${tab}`}
                className="mx-auto max-w-270 px-6 py-5"
              >
                {settings.settingsState !== undefined && <Panel settings={settings} />}
              </section>
            </ScrollArea>
          </Activity>
        );
      })}
    </div>
  );
}

declare global {
  interface DocumentEventMap {
    /** Fired whenever a tab is chosen, even if it is open already. */
    'tavrin:settings-tab': CustomEvent<{ tab: SettingsTab }>;
  }
}

/**
 * Keeps the open tab and announces each choice. Go through `chooseTab`: setting the stored value
 * directly would skip the event.
 */
function useActiveTab() {
  const [stored, setActiveTab] = useStickyState<SettingsTab>('general', TAB_KEY);
  const chooseTab = useCallback(
    (tab: SettingsTab) => {
      // Choosing the open tab again changes no state, so listeners learn of it only through the
      // event.
      setActiveTab(tab);
      document.dispatchEvent(new CustomEvent('tavrin:settings-tab', { detail: { tab } }));
    },
    [setActiveTab],
  );
  // Whatever the subscription returns becomes the effect's cleanup. Outside the desktop
  // application there is no bridge, and the effect does nothing.
  useEffect(
    () => getDesktopBridge()?.onSettingsSelectTab?.(({ tab }) => chooseTab(tab)),
    [chooseTab],
  );
  // Storage may hold a value that is no longer a tab; it is read as `general` but not overwritten.
  return [isSettingsTab(stored) ? stored : 'general', chooseTab] as const;
}

/**
 * The stored value is JSON, such as `"mcp"` with its quotes.
 */
const TAB_KEY = 'nefo-desktop-settings-tab';

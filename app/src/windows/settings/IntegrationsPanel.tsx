import { Tabs } from '../../ui/Tabs';
import { ApiPanel } from './ApiPanel';
import { CloudMcpPanel } from './CloudMcpPanel';
import { useCloudKey } from './useCloudKey';
import type { DesktopSettings } from './useSettings';

const TABS = (['mcp', 'api'] as const).map((value) => ({
  value,
  label: value.toUpperCase(),
  id: `integration-${value}-tab`,
  panelId: `integration-${value}`,
}));

/** How other programs reach the user's data, through the cloud and on this computer. */
export function IntegrationsPanel({ settings }: { settings: DesktopSettings }) {
  const cloudKey = useCloudKey();
  const { activeTab, selectTab } = cloudKey;
  return (
    <div className="flex flex-col items-start gap-4">
      <Tabs id="integration" label="MCP / API" value={activeTab} onChange={selectTab} tabs={TABS} />
      {[
        { tab: 'api', Panel: ApiPanel },
        { tab: 'mcp', Panel: CloudMcpPanel },
      ].map(({ tab, Panel }) => (
        // Both panels stay on the page, so that a hidden one keeps what was typed.
        <div
          key={tab}
          role="tabpanel"
          id={`integration-${tab}`}
          aria-labelledby={`integration-${tab}-tab`}
          hidden={tab !== activeTab}
          className={tab === activeTab ? 'flex w-full flex-col gap-4' : 'hidden'}
        >
          <Panel settings={settings} cloudKey={cloudKey} />
        </div>
      ))}
    </div>
  );
}

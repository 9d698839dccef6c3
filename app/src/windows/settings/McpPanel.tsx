import { Card } from '../../ui/Card';
import { PreferenceSwitch } from './PreferenceSwitch';
import type { Settings } from './useSettings';

/** What other programs may do with the user's data. */
export function McpPanel({ settings }: { settings: Settings }) {
  const texts = settings.copy.mcp;
  return (
    <Card className="py-2">
      <PreferenceSwitch
        settings={settings}
        name="mcpAllowWrite"
        title={texts.allowWriteTitle}
        description={texts.allowWriteDescription}
      />
    </Card>
  );
}

import { LocalMcpPanel } from './LocalMcpPanel';
import type { Settings } from './useSettings';

/** What other programs may do with the user's data. */
export function McpPanel({ settings }: { settings: Settings }) {
  return <LocalMcpPanel settings={settings} />;
}

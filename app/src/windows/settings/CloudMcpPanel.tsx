/*
 * Shows how to connect a client to the cloud MCP server: its address, the state of the key, and a
 * configuration to copy. The key is not managed here; a button leads to the API tab, which works
 * on the same `cloudKey`. Refreshing only asks for the `status`. The local mode sits in a second
 * card, folded away under its own heading.
 */
import { Button } from '../../ui/Button';
import { Card } from '../../ui/Card';
import { Collapsible } from '../../ui/Collapsible';
import { writeMcpConfiguration } from '../../utils/apiExamples';
import { LocalMcpPanel } from './LocalMcpPanel';
import { Code, CopyRow, type KeyPanelProps, KeyStatus } from './PanelParts';

export function CloudMcpPanel({ settings, cloudKey }: KeyPanelProps) {
  const texts = settings.copy.api;
  const { state, busy, copy, selectTab, manage } = cloudKey;
  // Undefined until the state has arrived. The address then shows as a dash, and both copy buttons
  // are off.
  const url = state?.mcpUrl;
  // The placeholder keeps the configuration readable before the address is known. It cannot be
  // copied with the button in that form, as that needs `url`.
  const configuration = writeMcpConfiguration(url || 'YOUR_MCP_URL');
  return (
    <>
      <Card className="flex flex-col gap-3">
        <h2 className="font-semibold text-body">{texts.cloudMcp}</h2>
        <p className="text-muted">{texts.cloudMcpDescription}</p>
        <CopyRow
          id="mcp-copy-url"
          title="MCP URL"
          label={texts.copy}
          disabled={!url}
          onCopy={() => copy(url ?? '')}
        />
        <Code id="cloud-mcp-url">{url || '—'}</Code>
        <p className="text-muted text-note">{texts.cloudMcpAuth}</p>
        <div className="flex flex-wrap gap-2">
          <Button id="mcp-manage-key" onClick={() => selectTab('api')}>
            {texts.manageKey}
          </Button>
          <Button
            look="plain"
            id="mcp-refresh-cloud"
            disabled={busy}
            onClick={() => void manage('status')}
          >
            {texts.refresh}
          </Button>
        </div>
        <KeyStatus id="cloud-mcp-status" settings={settings} cloudKey={cloudKey} />
        <Collapsible label={texts.cloudMcpConfig}>
          <Code id="cloud-mcp-config">{configuration}</Code>
          <CopyRow
            id="mcp-copy-cloud-config"
            label={texts.copy}
            disabled={!url}
            onCopy={() => copy(configuration)}
          />
        </Collapsible>
        <p className="text-muted text-note">{texts.cloudMcpScope}</p>
      </Card>
      <Card className="py-2">
        <Collapsible label={texts.localMode}>
          <p className="mb-4 text-muted">{texts.localAccess}</p>
          <LocalMcpPanel settings={settings} />
        </Collapsible>
      </Card>
    </>
  );
}

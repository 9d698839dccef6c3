/*
 * Lets the user connect assistants on this computer to the app's data and manage the external MCP
 * servers that the app itself may start. `LocalMcpPanel` calls `useLocalMcp` once and hands the
 * result, with the texts, to its sections, which keep no copy of that state. Actions run in the
 * hook and come back as `busy`, `statuses` and new server data. The one piece of state held here
 * is the pending question in `ExternalServers`, which stands between a click on a disconnected
 * server and `askServer`.
 */
import { type ReactNode, useState } from 'react';
import type { McpServerListing } from '../../bridge/mcpServers';
import { Badge } from '../../ui/Badge';
import { Button } from '../../ui/Button';
import { Card } from '../../ui/Card';
import { Collapsible } from '../../ui/Collapsible';
import { Dialog } from '../../ui/Dialog';
import { Code, Small } from './PanelParts';
import { PreferenceSwitch } from './PreferenceSwitch';
import { useLocalMcp } from './useLocalMcp';
import type { DesktopSettings } from './useSettings';

/**
 * Derived from the hook, so that the sections follow whatever it returns without a second list of
 * its members.
 */
type LocalMcp = ReturnType<typeof useLocalMcp>;
type SectionProps = { mcp: LocalMcp; texts: DesktopSettings['copy']['mcp'] };

/** How assistants on this computer reach the user's data, and which servers the application may use. */
export function LocalMcpPanel({ settings }: { settings: DesktopSettings }) {
  // Call this hook here only. A second call in a section would hold its own editor text, busy mark
  // and statuses, and the two would drift apart.
  const mcp = useLocalMcp(settings);
  const texts = settings.copy.mcp;
  const section = { mcp, texts };
  return (
    <div className="flex flex-col gap-4">
      <Card className="flex flex-col items-start gap-2">
        <p className="font-medium text-clay-ink text-hint">{texts.kicker}</p>
        <h2 className="font-semibold text-body">{texts.tavrinTitle}</h2>
        <p className="text-muted">{texts.tavrinDescription}</p>
        <Button className="mt-2" onClick={mcp.copyAgentCommand}>
          {texts.copyAgentCommand}
        </Button>
        <StatusLine status={mcp.statuses.data} />
      </Card>
      <Card className="py-2">
        <PreferenceSwitch
          settings={settings}
          name="mcpAllowWrite"
          title={texts.allowWriteTitle}
          description={texts.allowWriteDescription}
        />
      </Card>
      <Connection {...section} />
      <Diagnostics {...section} />
      <Section title={texts.usageTitle} description={texts.usageLabel}>
        <ul className="list-disc space-y-1.5 ps-5 text-note marker:text-faint">
          {texts.usageExamples.map((example) => (
            <li key={example}>{example}</li>
          ))}
        </ul>
      </Section>
      <Card className="py-2">
        <Collapsible label={texts.title}>
          <ExternalServers {...section} />
        </Collapsible>
      </Card>
    </div>
  );
}

/**
 * Shows the same setup in two forms: the full text for an assistant, which the button at the top
 * of the panel copies, and the bare JSON, folded away. The small button here calls `copyConfig`,
 * and its result appears in the data status line.
 */
function Connection({ mcp, texts }: SectionProps) {
  return (
    <Section title={texts.connectTitle} description={texts.agentCommandLabel}>
      <Code className="max-h-60">{mcp.agentCommand}</Code>
      <Small onClick={mcp.copyConfig}>{texts.copyConfig}</Small>
      <Collapsible label={texts.jsonSummary} className="w-full">
        <Code>{mcp.clientJson}</Code>
      </Collapsible>
    </Section>
  );
}

/**
 * Tells whether a usable snapshot exists and where. A snapshot that is still unknown gets the same
 * heading as a missing one, because only `ok` selects the ready title.
 */
function Diagnostics({ mcp, texts }: SectionProps) {
  const { snapshot, snapshotPath } = mcp.tavrin;
  // May be false or undefined instead of a text. Both are dropped when the line is joined.
  const exportedAt = snapshot?.ok && snapshot.exportedAt;
  // A good snapshot with 14 keys exported at "noon" gives its path, "exportedAt noon" and "14
  // keys", joined by dots. A missing one gives its path and "snapshot_missing". Zero keys still
  // show as "0 keys", since that text is not empty. Without any snapshot the configured path is
  // used, or "-" if there is none.
  const detail = [
    `${texts.snapshotPath} ${snapshot?.path ?? snapshotPath ?? '-'}`,
    exportedAt && `exportedAt ${exportedAt}`,
    snapshot?.ok ? `${snapshot.keyCount} keys` : snapshot?.code,
  ];
  // Each button is disabled only by its own action, so a running test does not block a refresh of
  // the snapshot.
  return (
    <Section title={texts.diagnosticsTitle} description={texts.diagnosticsDescription}>
      <div>
        <h3 className="font-medium">
          {snapshot?.ok ? texts.snapshotReadyTitle : texts.snapshotMissingTitle}
        </h3>
        <p className="text-hint text-muted wrap-anywhere">{detail.filter(Boolean).join(' · ')}</p>
      </div>
      <div className="flex flex-wrap gap-2">
        <Small disabled={mcp.busy === 'snapshot'} onClick={mcp.refreshSnapshot}>
          {texts.refreshSnapshot}
        </Small>
        <Small disabled={mcp.busy === 'test'} onClick={mcp.testDataSource}>
          {texts.testDataSource}
        </Small>
      </div>
      {/* Repeats the section's status, which may be out of sight. Screen readers need no repetition. */}
      <div aria-hidden="true">
        <StatusLine status={mcp.statuses.data} />
      </div>
    </Section>
  );
}

/**
 * Edits the server list as JSON text and shows the servers known to the hook. The text and the
 * list are separate: typing changes only `editorText`, and the rows come from `mcp.servers`. Rows
 * are keyed by name, so names must be unique.
 */
function ExternalServers({ mcp, texts }: SectionProps) {
  // Connecting to a server starts a program, so the user must confirm it first.
  const [asked, ask] = useState<Parameters<LocalMcp['askServer']> | null>(null);
  // A connected server is asked at once, while any action on another one is put in `asked` and
  // opens the dialog. The name is inserted through a function because `replace` would read signs
  // such as `$&` in a plain string as patterns.
  return (
    <div className="flex flex-col items-start gap-3">
      <p className="text-muted">{texts.description}</p>
      <p className="rounded-control bg-warning-soft px-3 py-2 text-note text-warning-ink">
        {texts.riskDescription}
      </p>
      <textarea
        aria-label={texts.title}
        spellCheck={false}
        rows={10}
        value={mcp.editorText}
        onChange={({ target }) => mcp.editConfig(target.value)}
        className="ph-no-capture w-full resize-y rounded-control border border-line bg-sunken p-3 font-mono text-hint outline-none focus:border-faint"
      />
      <div className="flex flex-wrap gap-2">
        <Small disabled={mcp.busy === 'save'} onClick={mcp.saveMcpConfig}>
          {texts.save}
        </Small>
        <Small disabled={mcp.busy === 'refresh'} onClick={mcp.refresh}>
          {texts.refresh}
        </Small>
      </div>
      <StatusLine status={mcp.statuses.servers} />
      <Code>{EXAMPLE}</Code>
      {mcp.servers.length ? (
        <ul className="flex w-full flex-col gap-2">
          {mcp.servers.map((server) => (
            <Server
              key={server.name}
              mcp={mcp}
              texts={texts}
              server={server}
              onAsk={(action) =>
                server.connected ? void mcp.askServer(action, server) : ask([action, server])
              }
            />
          ))}
        </ul>
      ) : (
        <p className="w-full rounded-control bg-sunken px-3 py-2.5 text-muted">{texts.empty}</p>
      )}
      <Dialog isOpen={asked !== null} onClose={() => ask(null)} aria-label={texts.connect}>
        <p className="wrap-anywhere">
          {texts.connectConfirm.replace('{{name}}', () => asked?.[1].name ?? '')}
        </p>
        <div className="mt-6 flex justify-end gap-2">
          <Button look="plain" autoFocus onClick={() => ask(null)}>
            {texts.cancel}
          </Button>
          <Button
            onClick={() => {
              // `asked` holds the exact arguments of `askServer`, so the confirmed action runs on
              // the server that was clicked, be it connecting or listing tools. The dialog then
              // closes without waiting for the answer.
              if (asked) void mcp.askServer(...asked);
              ask(null);
            }}
          >
            {texts.connect}
          </Button>
        </div>
      </Dialog>
    </div>
  );
}

/**
 * `onAsk` takes the action alone; the parent adds the server and decides whether to confirm.
 * Calling `mcp.askServer` from a row would skip that question.
 */
type ServerProps = SectionProps & {
  server: McpServerListing;
  onAsk: (action: Parameters<LocalMcp['askServer']>[0]) => void;
};

/**
 * Shows one server and reports clicks through `onAsk`. The last error stands next to the state
 * instead of replacing it, and the command is joined with spaces for reading only.
 */
function Server({ mcp, texts, server, onAsk }: ServerProps) {
  const { name, command, args, disabled, connected, lastError, tools } = server;
  // Disabled comes first, so a server that is both disabled and connected reads as disabled. The
  // value is also the key of its text in `texts`.
  const state = disabled ? 'disabled' : connected ? 'connected' : 'disconnected';
  // Work on a server is marked by a `busy` value ending in a space and its name. The space keeps
  // `files` from matching a value that ends in `myfiles`, and plain values such as `save` match no
  // row by accident of spelling. With nothing busy the result is undefined, which leaves the
  // buttons enabled.
  const isBusy = mcp.busy?.endsWith(` ${name}`);
  return (
    <li className="ph-no-capture flex flex-col gap-2 rounded-control bg-sunken px-3 py-2.5">
      <div className="flex flex-wrap items-center gap-2">
        <div className="min-w-0 flex-1">
          <h3 className="font-medium wrap-anywhere">{name}</h3>
          <p className={`text-hint wrap-anywhere ${lastError ? 'text-danger-ink' : 'text-muted'}`}>
            {[texts[state], lastError].filter(Boolean).join(' · ')}
          </p>
        </div>
        <Small
          disabled={disabled || isBusy}
          onClick={() => onAsk(connected ? 'mcpDisconnect' : 'mcpConnect')}
        >
          {connected ? texts.disconnect : texts.connect}
        </Small>
        <Small disabled={disabled || isBusy} onClick={() => onAsk('mcpListTools')}>
          {texts.listTools}
        </Small>
      </div>
      <code className="text-hint text-muted wrap-anywhere">{[command, ...args].join(' ')}</code>
      {tools.length ? (
        <ul className="flex flex-wrap gap-1">
          {tools.map((tool) => (
            <li key={tool.name}>
              <Badge tone="accent">{tool.name}</Badge>
            </li>
          ))}
        </ul>
      ) : (
        <p className="text-hint text-muted">{texts.toolsEmpty}</p>
      )}
    </li>
  );
}

type PanelSectionProps = { title: string; description: string; children: ReactNode };

/**
 * The arrow components and `EXAMPLE` may stand below their users, because they are read only when
 * a component renders, after the module has loaded.
 */
const Section = ({ title, description, children }: PanelSectionProps) => (
  <Card className="flex flex-col items-start gap-3">
    <div>
      <h2 className="font-semibold">{title}</h2>
      <p className="mt-1 text-muted">{description}</p>
    </div>
    {children}
  </Card>
);

/**
 * An absent status renders an empty paragraph, which `empty:hidden` takes out of the layout. The
 * success colour is therefore never seen without a message.
 */
const StatusLine = ({ status }: { status?: { message: string; isError: boolean } }) => (
  <p
    role="status"
    className={`text-note wrap-anywhere empty:hidden ${status?.isError ? 'text-danger-ink' : 'text-success-ink'}`}
  >
    {status?.message}
  </p>
);

/**
 * Built once and only displayed below the editor. It is never put into the editor or saved.
 */
const EXAMPLE = JSON.stringify(
  {
    mcpServers: {
      filesystem: {
        command: 'npx',
        args: ['-y', '@modelcontextprotocol/server-filesystem', '~/Desktop'],
      },
    },
  },
  null,
  2,
);

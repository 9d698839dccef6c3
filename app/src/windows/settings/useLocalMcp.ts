/*
 * Keeps the state of the MCP tab and performs its actions through the desktop bridge. Requests
 * pass through `run`, which marks the action as busy and turns a failure into null, so that the
 * actions need to check only the answer. A good answer is merged into the shared state, and the
 * outcome appears in the status of its section. The text in the editor is a separate draft over
 * the stored configuration, and it is dropped once a refresh or a save succeeds.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import type { McpServerListing, McpServersConfig, TavrinMcpState } from '../../bridge/mcpServers';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { Result } from '../../bridge/requests';
import { buildAgentMcpCommand } from './buildAgentMcpCommand';
import type { DesktopSettings } from './useSettings';

type McpState = {
  config: McpServersConfig;
  /** The state of the application's own server for assistants. */
  tavrin: Partial<TavrinMcpState>;
  servers: readonly McpServerListing[];
};

/** Each section shows the result of its last action. */
type Section = 'data' | 'servers';
type Status = { message: string; isError: boolean };

const EMPTY: McpState = { config: { mcpServers: {} }, tavrin: {}, servers: [] };

/** The application's own server for assistants, and the servers whose tools the application may use. */
export function useLocalMcp({ copy: { mcp: texts }, language }: DesktopSettings) {
  const bridge = getDesktopBridge();
  const [state, setState] = useState(EMPTY);
  // The edited list as text. Null while it is unchanged.
  const [draft, setDraft] = useState<string | null>(null);
  const [statuses, setStatuses] = useState<{ [Name in Section]?: Status }>({});
  const [busy, setBusy] = useState<string | null>(null);

  const { config, tavrin, servers } = state;
  // Until the state has loaded, these defaults give a configuration with "node" and no arguments.
  const { command = 'node', args = [], env } = tavrin.mcp ?? {};
  // Without `env` the key is left out altogether, as spreading undefined adds nothing.
  const clientConfig = { mcpServers: { tavrin: { command, args, ...(env && { env }) } } };
  const clientJson = JSON.stringify(clientConfig, null, 2);
  const agentCommand = buildAgentMcpCommand(clientConfig, language);

  // An empty message removes the status of the section and leaves the other section alone.
  const show = (section: Section, message = '', isError = false) =>
    setStatuses((known) => ({ ...known, [section]: message ? { message, isError } : undefined }));
  // `||` also replaces an empty message, which `show` would take as a wish to clear the status.
  const fail = (section: Section, message?: string) =>
    show(section, message || texts.connectFailed, true);

  /** Runs a request. A missing answer counts as a failure. */
  async function run<Answer>(action: string, request?: Promise<Answer>): Promise<Answer | null> {
    setBusy(action);
    // Without a bridge there is no request, and the rejected promise leads to the same null as a
    // failed one. Callers therefore never need a `try`.
    const answer = await (request ?? Promise.reject()).catch(() => null);
    setBusy(null);
    return answer;
  }

  async function loadMcpState(): Promise<boolean> {
    const answer = await run('refresh', bridge?.mcpGetState?.());
    if (!answer?.success) return false;
    const { config, tavrin, servers } = answer;
    setState({ config, tavrin, servers });
    return true;
  }
  // Unlike a refresh, this keeps what the user has typed meanwhile.
  const loadAtStart = useEffectEvent(() => void loadMcpState());
  useEffect(() => loadAtStart(), []);

  async function refresh() {
    // Leaves before the draft is dropped, so a failed refresh does not cost the user the typed
    // text.
    if (!(await loadMcpState())) return fail('servers');
    setDraft(null);
    show('servers', texts.refreshed);
  }

  async function saveMcpConfig() {
    let config: unknown;
    try {
      // An untouched editor sends the stored configuration. One that was emptied, or holds only
      // spaces, sends `{}`, because `JSON.parse` would throw on an empty text.
      config = JSON.parse(draft?.trim() || (draft === null ? JSON.stringify(state.config) : '{}'));
    } catch {
      return show('servers', texts.invalidJson, true);
    }
    const answer = await run('save', bridge?.mcpSaveConfig?.({ config }));
    if (!answer?.success) {
      // An answer with `{ files: 'invalid' }` yields "files: invalid". Without errors the list is
      // empty, and `trim` removes the space left by joining.
      const errors = Object.entries(answer?.errors ?? {}).map(([name, code]) => `${name}: ${code}`);
      return show('servers', [texts.saveFailed, errors.join('; ')].join(' ').trim(), true);
    }
    setState({ ...state, config: answer.config, servers: answer.servers });
    setDraft(null);
    show('servers', texts.saved);
  }

  async function askServer(
    action: 'mcpConnect' | 'mcpDisconnect' | 'mcpListTools',
    { name }: McpServerListing,
  ) {
    const asked: Promise<Result<Pick<McpState, 'servers'>>> | undefined = bridge?.[action]?.({
      name,
    });
    // The name is part of the action, such as "mcpConnect files", so the view can tell which
    // server is busy.
    const answer = await run(`${action} ${name}`, asked);
    if (!answer?.success) return fail('servers', answer?.error);
    setState((known) => ({ ...known, servers: answer.servers }));
    // Clears an error that an earlier attempt left behind.
    show('servers');
  }

  async function refreshSnapshot() {
    const answer = await run('snapshot', bridge?.tavrinApiGetSnapshot?.());
    if (!answer?.success) return fail('data');
    const { path: snapshotPath, snapshotStatus: snapshot, api } = answer;
    setState((known) => ({ ...known, tavrin: { ...known.tavrin, snapshotPath, snapshot, api } }));
    show('data', texts.snapshotReady);
  }

  async function testDataSource() {
    const answer = await run('test', bridge?.tavrinMcpTest?.({ language }));
    // Comes before the check for success, since a failed test may still report the state of the
    // snapshot.
    if (answer?.snapshot) {
      const { snapshot } = answer;
      setState((known) => ({ ...known, tavrin: { ...known.tavrin, snapshot } }));
    }
    // The message for the user goes first, then the error code, and `fail` adds the general text
    // if both are absent.
    if (!answer?.success) return fail('data', answer?.message || answer?.error);
    show('data', texts.testReady.replace('{{count}}', String(answer.tools.length)));
  }

  async function copy(text: string, done: string) {
    const answer = await run('copy', bridge?.clipboardWriteText?.({ text }));
    if (answer?.success) show('data', done);
    else fail('data', answer?.error);
  }

  return {
    tavrin,
    servers,
    statuses,
    busy,
    clientJson,
    agentCommand,
    editorText: draft ?? JSON.stringify({ mcpServers: config.mcpServers }, null, 2),
    editConfig: setDraft,
    refresh,
    saveMcpConfig,
    askServer,
    refreshSnapshot,
    testDataSource,
    copyConfig: () => copy(clientJson, texts.copyReady),
    copyAgentCommand: () => copy(agentCommand, texts.agentCommandReady),
  };
}

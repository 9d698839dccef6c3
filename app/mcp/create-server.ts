/*
 * Builds an MCP server that lists the shared tool definitions and runs the functions from
 * `createToolCalls` behind them. A request goes from the handler to `call`, which finds the tool,
 * checks the arguments against its input schema, and runs it either directly or, if there is a
 * `requestId`, through `answerOnce`. Errors thrown on the way are caught in the handler and become
 * a tool result with `isError`. The remembered answers belong to one server object and last no
 * longer than it does.
 */
import { Server } from '@modelcontextprotocol/sdk/server/index.js';
import { CallToolRequestSchema, ListToolsRequestSchema } from '@modelcontextprotocol/sdk/types.js';
import { CfWorkerJsonSchemaValidator } from '@modelcontextprotocol/sdk/validation/cfworker';
import {
  getMcpTools,
  MCP_TOOLS_VERSION,
  toToolResult,
} from '../supabase/functions/_shared/mcpTools';
import { createToolCalls, getFingerprint } from './tool-calls';

/** How many answers are remembered for clients that send a request again. */
const KEPT_ANSWERS = 200;

const INSTRUCTIONS = `Tavrin holds the user's tasks, board and cycle.
Read them only when the current request says "use Tavrin MCP" (使用 TAVRIN MCP). That holds for this request, not for later ones. Setting up and listing tools allow no reading.
Write only what the user has asked for. Leave files, other applications and the web alone unless asked.`;

const HINTS: Record<string, string> = {
  desktop_app_not_running: 'Open the Tavrin desktop application and try again.',
  snapshot_missing: 'Open the Tavrin desktop application once, so that it writes its data.',
  writes_disabled: 'The user has switched writes off in the settings of Tavrin.',
  rate_limited_burst: 'Too many writes at once. Send it again in a second.',
  rate_limited: 'Too many writes. Send it again in a minute.',
  storage_full: 'There is no room left in Tavrin. The user has to delete something first.',
  version_conflict: 'The task has changed since it was read. Ask the user before changing it.',
};

/** Offers the user's tasks and board to an assistant. */
export function createTavrinServer(...sources: Parameters<typeof createToolCalls>): Server {
  const tools = getMcpTools('local');
  const calls = createToolCalls(...sources);
  const validator = new CfWorkerJsonSchemaValidator();
  const checks = new Map(
    tools.map(({ name, inputSchema }) => [name, validator.getValidator(inputSchema)]),
  );
  const answers = new Map<string, Promise<object>>();

  const server = new Server(
    { name: 'tavrin', version: MCP_TOOLS_VERSION },
    { capabilities: { tools: {} }, instructions: INSTRUCTIONS },
  );
  server.setRequestHandler(ListToolsRequestSchema, () => ({ tools }));
  server.setRequestHandler(CallToolRequestSchema, async ({ params }) => {
    try {
      // The `await` has to stay inside the `try`. Without it, a rejected promise would leave the
      // handler as it is and get no hint.
      return toToolResult(await call(params.name, params.arguments ?? {}));
    } catch (failure) {
      const { message } = failure as Error;
      // Only a message that equals a key of `HINTS` gets a hint. One like `invalid_arguments: ...`
      // finds none, and `hint` is undefined.
      return { ...toToolResult({ error: message, hint: HINTS[message] }), isError: true };
    }
  });
  return server;

  function call(name: string, given: Record<string, unknown>): Promise<object> {
    const run = calls.get(name);
    const check = checks.get(name);
    if (!run || !check) throw new Error('unknown_tool');
    const { valid, errorMessage } = check(given);
    if (!valid) throw new Error(`invalid_arguments: ${errorMessage}`);
    const answer = () => run(given as never);
    // The tool's name is part of the key, so two tools that are given the same arguments don't
    // share an answer.
    return given.requestId ? answerOnce(`${name} ${getFingerprint(given)}`, answer) : answer();
  }

  /** A client that has lost an answer sends the request again, and must not change anything twice. */
  function answerOnce(request: string, run: () => Promise<object>): Promise<object> {
    const known = answers.get(request);
    if (known) return known;
    const answer = run();
    // The promise is stored before it settles, so a repeat that comes while the first call still
    // runs waits for the same result.
    answers.set(request, answer);
    // A failed call is forgotten, so that sending it again really runs it. The caller still sees
    // the failure, since it holds `answer` itself.
    answer.catch(() => answers.delete(request));
    // A `Map` lists its keys in the order they were added, so the first is the oldest. Each call
    // adds at most one, so dropping one at 201 entries is enough.
    const [oldest] = answers.keys();
    if (oldest && answers.size > KEPT_ANSWERS) answers.delete(oldest);
    return answer;
  }
}

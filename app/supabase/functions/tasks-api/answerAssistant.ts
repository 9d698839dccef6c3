/*
 * Runs one MCP message through a server that lives only for this request. The origin and method
 * are checked first, then the account is opened and the body parsed, and only then does the SDK
 * pass the message to a tool. A refusal inside a tool becomes a tool result that the assistant can
 * read, except for a wrong key, which becomes the HTTP answer itself.
 */
import { Server } from '@modelcontextprotocol/sdk/server/index.js';
import { WebStandardStreamableHTTPServerTransport } from '@modelcontextprotocol/sdk/server/webStandardStreamableHttp.js';
import { CallToolRequestSchema, ListToolsRequestSchema } from '@modelcontextprotocol/sdk/types.js';
import { isRecord } from '../../../src/utils/isRecord';
import { MCP_TOOLS_VERSION, toToolResult } from '../_shared/mcpTools';
import type { Project } from './database';
import { CLOUD_TOOLS } from './operations';
import { checkInput } from './readInput';
import { openAccount, readBody } from './receive';
import { refuse, toRefusal } from './refusal';
import { runTool } from './runTool';

/** Answers one message of an assistant. Nothing is remembered between two requests. */
export async function answerAssistant(request: Request, project: Project): Promise<Response> {
  const origin = request.headers.get('origin');
  // Requests without an origin pass. If the project has no list of origins, each request that
  // names one is refused.
  if (origin && !project.allowedOrigins?.includes(origin)) refuse(403, 'origin_not_allowed');
  // Must come before the account is opened, since browsers send a preflight without the key.
  if (request.method === 'OPTIONS') return withOrigin(new Response(null, { status: 204 }), origin);
  if (request.method !== 'POST') refuse(405, 'method_not_allowed');

  const database = await openAccount(request, project);
  const parsedBody = await readBody(request);
  // Several messages in one request would be counted as one.
  if (!isRecord(parsedBody)) return refuse(400, 'invalid_body');
  // Tools check the key themselves, and notices get no answer, so only other messages check it
  // here.
  const isQuestion = 'id' in parsedBody && parsedBody.method !== 'tools/call';
  if (isQuestion) await database.read('greet');

  let isStranger = false;
  const server = new Server(
    { name: 'tavrin', version: MCP_TOOLS_VERSION },
    { capabilities: { tools: {} } },
  );
  server.setRequestHandler(ListToolsRequestSchema, () => ({ tools: [...CLOUD_TOOLS.values()] }));
  server.setRequestHandler(CallToolRequestSchema, async ({ params }) => {
    try {
      return toToolResult(
        await runTool(database, params.name, checkInput(params.name, params.arguments ?? {})),
      );
    } catch (thrown) {
      const { status, ...refusal } = toRefusal(thrown);
      // Carries the status out of the handler, because the SDK would wrap it in an ordinary
      // answer. A 409, for example, stays a tool result.
      isStranger = status === 401;
      return { ...toToolResult(refusal), isError: true };
    }
  });
  // With JSON answers, `handleRequest` waits until the tool has finished. A stream would be
  // returned earlier, before `isStranger` is set.
  const transport = new WebStandardStreamableHTTPServerTransport({ enableJsonResponse: true });
  await server.connect(transport);
  // The body was already read above and can't be read twice, so it is handed over parsed.
  const response = await transport.handleRequest(request, { parsedBody });
  return isStranger ? refuse(401, 'invalid_key') : withOrigin(response, origin);
}

/**
 * Changes the headers in place, so it can't take a response straight from `fetch`, whose headers
 * are immutable.
 */
function withOrigin(response: Response, origin: string | null): Response {
  if (!origin) return response;
  response.headers.set('access-control-allow-origin', origin);
  response.headers.set('access-control-allow-methods', 'POST');
  response.headers.set(
    'access-control-allow-headers',
    'authorization, content-type, mcp-protocol-version',
  );
  response.headers.set('vary', 'origin');
  return response;
}

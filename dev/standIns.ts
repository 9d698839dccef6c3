import type { IncomingMessage, ServerResponse } from 'node:http';
import { type Connect, type Plugin, runnerImport } from 'vite';
import { answerRequest } from '../app/api/answerRequest.mjs';

/** The replacements for outside services in development and tests, by path. */
const STAND_INS: Record<string, (response: ServerResponse) => void> = {
  '/outside/analytics': (response) => sendJson(response, {}),
  '/outside/desktop': (response) => sendJson(response, {}),
  '/outside/extension': (response) => sendJson(response, {}),
  '/outside/country': (response) => sendJson(response, { country: 'GB' }),
  /** All e-mails that the backend has sent, the newest last: `{ to, code, link }`. */
  '/outside/mails': async (response) => sendJson(response, (await backend)?.mails ?? []),
};

const SETTINGS = {
  VITE_PUBLIC_ORIGIN: '/',
  VITE_DESKTOP_DOWNLOAD_URL: '/outside/desktop',
  VITE_EXTENSION_UPDATE_URL: '/outside/extension',
  VITE_BACKEND_URL: '/outside/backend',
  VITE_BACKEND_KEY: 'stand-in',
  VITE_ANALYTICS_URL: '/outside/analytics',
  VITE_ANALYTICS_KEY: 'stand-in',
  VITE_COUNTRY_URL: '/outside/country',
  VITE_PAGE_SERVICE_URL: '',
  VITE_VIDEO_SERVICE_URL: '',
  VITE_PROXY_URLS: '',
  VITE_SUPPORT_EMAIL: 'support@tavrin.example',
};

export function standIns(): Plugin {
  return {
    name: 'tavrin-stand-ins',
    // The environment has priority over settings files, so no developer's setting leads a test outside.
    config(_config, { mode }) {
      Object.assign(process.env, SETTINGS);
      isForTests = mode === 'test';
    },
    configureServer: (server) => void server.middlewares.use(answer),
    configurePreviewServer: (server) => void server.middlewares.use(answer),
  };
}

const answer: Connect.NextHandleFunction = (request, response, next) => {
  const [, taskApi] = /^(?:\/api(?=\/v1\/)|(?=\/mcp$))(.*)/.exec(request.url ?? '') ?? [];
  // A web server passes these requests on in the same way.
  if (taskApi) request.url = `/outside/backend/functions/v1/tasks-api${taskApi}`;
  if (request.url?.startsWith('/outside/backend/')) {
    askBackend(request, response).catch(next);
    return;
  }
  const standIn = STAND_INS[request.url?.match(/^\/outside\/\w+/)?.[0] ?? ''];
  if (standIn) standIn(response);
  else next();
};

/** In tests, e-mails are not printed. They are read from `/outside/mails`. */
let isForTests = false;

let backend: ReturnType<typeof import('./backend/createBackend').createBackend> | undefined;

/** The backend starts with the first request, since most work on pages does not need it. */
async function askBackend(request: IncomingMessage, response: ServerResponse) {
  backend ??= runnerImport<typeof import('./backend/createBackend')>(
    './dev/backend/createBackend.ts',
  ).then(({ module }) => module.createBackend(isForTests ? { deliver: () => {} } : {}));
  await answerRequest((await backend).handler, request, response);
}

function sendJson(response: ServerResponse, value: unknown) {
  response.setHeader('content-type', 'application/json');
  response.end(JSON.stringify(value));
}

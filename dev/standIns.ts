import type { ServerResponse } from 'node:http';
import type { Connect, Plugin } from 'vite';

/** What development and tests reach in place of the services outside this machine. */
const STAND_INS: Record<string, (response: ServerResponse) => void> = {
  '/outside/analytics': (response) => sendJson(response, {}),
  '/outside/backend': (response) => sendJson(response, { message: 'The backend is down.' }, 503),
  '/outside/desktop': (response) => sendJson(response, {}),
  '/outside/extension': (response) => sendJson(response, {}),
  '/outside/country': (response) => sendJson(response, { country: 'GB' }),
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
    // The environment holds over every file: no setting of a developer leads a test outside.
    config: () => void Object.assign(process.env, SETTINGS),
    configureServer: (server) => void server.middlewares.use(answer),
    configurePreviewServer: (server) => void server.middlewares.use(answer),
  };
}

const answer: Connect.NextHandleFunction = (request, response, next) => {
  const standIn = STAND_INS[request.url?.match(/^\/outside\/\w+/)?.[0] ?? ''];
  if (standIn) standIn(response);
  else next();
};

function sendJson(response: ServerResponse, value: unknown, status = 200) {
  response.statusCode = status;
  response.setHeader('content-type', 'application/json');
  response.end(JSON.stringify(value));
}

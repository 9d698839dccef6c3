import { fetchPublic } from './fetchPublic';
import { createHandler } from './handler';

/** The web service for `npm start`. Only this machine's user asks, so its proxy may be used. */
export const handler = createHandler((address, request) =>
  fetchPublic(address, { ...request, isProxied: true }),
);

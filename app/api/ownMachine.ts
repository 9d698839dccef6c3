import { fetchPublic } from './fetchPublic';
import { createHandler } from './handler';

/** The same service for `npm start`, whose only user is this machine's own, with whatever proxy that has. */
export const handler = createHandler((address, request) =>
  fetchPublic(address, { ...request, isProxied: true }),
);

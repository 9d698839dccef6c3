import { join } from 'node:path';
import { buildProgram } from './build/buildProgram.mjs';

/** Builds the server for assistants. */
export const buildMcpServer = (/** @type {string} */ folder) =>
  buildProgram('app/mcp/tavrin-server.ts', join(folder, 'tavrin-server.cjs'), {
    output: { format: 'cjs' },
  });

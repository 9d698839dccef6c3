import { join } from 'node:path';
import { buildNodeProgram } from './build/nodeProgram.mjs';

/** Builds the server for assistants. */
export const buildMcpServer = (/** @type {string} */ folder) =>
  buildNodeProgram('app/mcp/tavrin-server.ts', join(folder, 'tavrin-server.cjs'), {
    output: { format: 'cjs' },
  });

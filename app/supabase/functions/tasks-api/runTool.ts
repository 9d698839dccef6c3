import type { Database } from './database';
import type { Input } from './readInput';
import { READS } from './reads';
import { write } from './write';

/** Runs a tool. Its input has to be checked before. */
export const runTool = (database: Database, tool: string, input: Input): Promise<object> =>
  READS[tool]?.(database, input) ?? write(database, tool, input);

import { skipEdits } from '../../../src/records/editTimes';
import type { Database } from './database';
import type { Input } from './readInput';
import { READS } from './reads';
import { write } from './write';

/** Runs a tool. Its input has to be checked before. */
export async function runTool(database: Database, tool: string, input: Input): Promise<object> {
  const answer = await (READS[tool]?.(database, input) ?? write(database, tool, input));
  // The snapshot is a copy of all data as it is stored.
  return tool === 'get_snapshot' ? answer : JSON.parse(JSON.stringify(answer, skipEdits));
}

import { isRecord } from '../../src/utils/isRecord';
import { safeReadJson, safeWriteJson } from '../files/json-files';

/** The other programs that the user lets the application call, as they are stored. */
export function readMcpServersConfig(file: string): Record<string, unknown> {
  const config = safeReadJson(file, null);
  return isRecord(config) ? config : { mcpServers: {} };
}

/** Their keys and passwords stand in it. */
export const writeMcpServersConfig = (file: string, config: unknown): boolean =>
  safeWriteJson(file, config, { ownerOnly: true });

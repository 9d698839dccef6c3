import { isRecord } from '../../src/utils/isRecord';
import { safeReadJson, safeWriteJson } from '../files/json-files';

/** Reads the stored list of MCP servers that the application may use. */
export function readMcpServersConfig(file: string): Record<string, unknown> {
  const config = safeReadJson(file, null);
  return isRecord(config) ? config : { mcpServers: {} };
}

/** Only the owner may read the file, since keys and passwords stand in it. */
export const writeMcpServersConfig = (file: string, config: unknown): boolean =>
  safeWriteJson(file, config, { ownerOnly: true });

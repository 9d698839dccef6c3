import { dirname, join } from 'node:path';
import { StdioServerTransport } from '@modelcontextprotocol/sdk/server/stdio.js';
import { createBridgeClient } from './bridge-client';
import { createTavrinServer } from './create-server';
import { createSnapshotReader } from './read-snapshot';

/** Started by an assistant's program, with which it talks over its standard input and output. */
const snapshotFile = process.env.TAVRIN_SNAPSHOT_PATH;
if (snapshotFile) {
  const bridgeFile = join(dirname(snapshotFile), 'tavrin-mcp-bridge.json');
  const server = createTavrinServer(
    createSnapshotReader(snapshotFile),
    createBridgeClient(bridgeFile),
  );
  void server.connect(new StdioServerTransport());
} else {
  console.error('TAVRIN_SNAPSHOT_PATH has to name the snapshot of the desktop application.');
  process.exitCode = 1;
}

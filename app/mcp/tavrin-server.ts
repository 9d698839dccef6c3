import { dirname, join } from 'node:path';
import { StdioServerTransport } from '@modelcontextprotocol/sdk/server/stdio.js';
import { createBridgeClient } from './bridge-client';
import { createTavrinServer } from './create-server';
import { createSnapshotReader } from './read-snapshot';

/** Started by an assistant's program, with which it talks over its standard input and output. */
const snapshotFile = process.env.TAVRIN_SNAPSHOT_PATH;
if (snapshotFile) {
  const bridgeFile = join(dirname(snapshotFile), 'tavrin-mcp-bridge.json');
  const readSnapshot = createSnapshotReader(snapshotFile);
  const send = createBridgeClient(bridgeFile);
  const server = createTavrinServer(async () => {
    // Where the application does not run, its last copy holds all there is.
    await send('POST', '/snapshot').catch(() => {});
    return readSnapshot();
  }, send);
  void server.connect(new StdioServerTransport());
} else {
  console.error('TAVRIN_SNAPSHOT_PATH has to name the snapshot of the desktop application.');
  process.exitCode = 1;
}

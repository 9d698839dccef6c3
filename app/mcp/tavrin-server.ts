import { dirname, join } from 'node:path';
import { StdioServerTransport } from '@modelcontextprotocol/sdk/server/stdio.js';
import { createBridgeClient } from './bridge-client';
import { createTavrinServer } from './create-server';
import { createSnapshotReader } from './read-snapshot';

/** An assistant's program starts this script and talks to it over standard input and output. */
const snapshotFile = process.env.TAVRIN_SNAPSHOT_PATH;
if (snapshotFile) {
  const bridgeFile = join(dirname(snapshotFile), 'tavrin-mcp-bridge.json');
  const readSnapshot = createSnapshotReader(snapshotFile);
  const send = createBridgeClient(bridgeFile);
  const server = createTavrinServer(async () => {
    // Asks the application for a new copy. If it doesn't run, nothing has changed since its last
    // one.
    await send('POST', '/snapshot').catch(() => {});
    return readSnapshot();
  }, send);
  void server.connect(new StdioServerTransport());
} else {
  console.error('TAVRIN_SNAPSHOT_PATH has to name the snapshot of the desktop application.');
  process.exitCode = 1;
}

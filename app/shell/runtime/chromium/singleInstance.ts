import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/**
 * Claims the folder for this process, and calls `onSecondStart` whenever another process wants it.
 * Answers null if another process has the folder already, whose `onSecondStart` is called then.
 */
export async function claimFolder(
  folder: string,
  onSecondStart: () => void,
): Promise<{ release: () => void } | null> {
  const name = `tavrin-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`;
  const place = process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), name);
  if (await call(place)) return null;
  // If nobody answers, the place is left over from a process that has crashed.
  rmSync(place, { force: true });

  const server = createServer((caller) => {
    caller.end();
    onSecondStart();
  });
  server.listen(place).unref();
  return { release: () => void server.close() };
}

function call(place: string): Promise<boolean> {
  return new Promise((resolve) => {
    const caller = connect(place);
    caller.once('connect', () => resolve(true));
    caller.once('error', () => resolve(false));
    caller.resume();
  });
}

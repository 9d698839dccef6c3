import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';

const NEW_PLACE = 'moved/';

/** Serves a folder with updates on this machine, like the real server. */
export async function startReleaseServer(folder: string) {
  const requests: string[] = [];
  let cut = Number.POSITIVE_INFINITY;
  let hasMoved = false;

  const server = createServer(({ url = '', headers }, response) => {
    const name = decodeURIComponent(url.slice(1));
    const [, start] = headers.range?.match(/^bytes=(\d+)-$/) ?? [];
    requests.push(start ? `${name} from ${start}` : name);
    if (hasMoved && !name.startsWith(NEW_PLACE)) {
      response.writeHead(302, { location: `/${NEW_PLACE}${name}` }).end();
      return;
    }
    let file: Buffer;
    try {
      file = readFileSync(join(folder, name.replace(NEW_PLACE, '')));
    } catch {
      response.writeHead(404).end();
      return;
    }
    const rest = file.subarray(Number(start ?? 0));
    response.writeHead(start ? 206 : 200, {
      'content-length': rest.length,
      ...(start && { 'content-range': `bytes ${start}-${file.length - 1}/${file.length}` }),
    });
    if (rest.length <= cut) {
      response.end(rest);
      return;
    }
    response.write(rest.subarray(0, cut));
    // If the connection broke at once, the data that was just sent would be lost too.
    setTimeout(() => response.destroy(), 50);
  });
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;

  return {
    address: `http://127.0.0.1:${port}/`,
    requests,
    /** Breaks the connection after this many bytes of an answer. */
    cutAfter(bytes: number) {
      cut = bytes;
    },
    /** Redirects all requests to another address from now on. */
    move() {
      hasMoved = true;
    },
    close: () => void server.close(),
  };
}

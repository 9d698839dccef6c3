/*
 * Runs a real nginx with the site's configuration and asks it for addresses over HTTP. The
 * configuration is rewritten to use a free local port, the built pages and two small servers,
 * which answer with the address they received. So a page is checked by comparing its text with the
 * file, and a forwarded request by reading the echo. Whatever is started registers its own end
 * with the running test.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import { type AddressInfo, createServer as createSocket } from 'node:net';
import { resolve } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findNginx } from '../scripts/setup.mjs';

const nginx = findNginx();
const PAGES = resolve('.cache/tests');
const CLOSED = "frame-ancestors 'none'";

// Without an installed nginx, the test is skipped instead of failing.
test.skipIf(!nginx)('nginx serves every address from the right file or server', async () => {
  const origin = await startNginx();
  const read = async (path: string) => {
    // Fetch unpacks the answer itself, so the text can be compared with the file although the
    // header still says gzip.
    const answer = await fetch(origin + path, { headers: { 'accept-encoding': 'gzip' } });
    return {
      answer,
      text: await answer.text(),
      header: (name: string) => answer.headers.get(name),
    };
  };
  const readFileOf = (name: string) => readFile(`${PAGES}/${name}`, 'utf8');

  // Each row holds an address, the file expected for it and its frame policy, where null means
  // that the header must be absent. In the row with %2f, fetch sends the address unchanged; nginx
  // decodes it and resolves the dots to /board, so the page must not get the open policy of
  // /embed.
  for (const [path, file, frames] of [
    ['/', 'index.html', CLOSED],
    ['/login', 'index.html', CLOSED],
    ['/clock/unknown', 'index.html', CLOSED],
    ['/product', 'product.html', CLOSED],
    ['/product/', 'product.html', CLOSED],
    ['/product/board?from=mail', 'product/board.html', CLOSED],
    ['/changelog/', 'changelog.html', CLOSED],
    ['/embed', 'embed.html', CLOSED],
    ['/board', 'standalone.html', CLOSED],
    ['/board/5/', 'standalone.html', CLOSED],
    ['/embed/clock.html?theme=dark', 'standalone.html', null],
    ['/embed/board/5', 'standalone.html', null],
    ['/embed/settings', 'index.html', CLOSED],
    ['/embed/..%2fboard', 'standalone.html', CLOSED],
    ['/MCP.md', 'MCP.md', CLOSED],
  ] as const) {
    const { answer, text, header } = await read(path);
    expect({ path, status: answer.status, isFile: text === (await readFileOf(file)) }).toEqual({
      path,
      status: 200,
      isFile: true,
    });
    expect([path, header('content-security-policy')]).toEqual([path, frames]);
    expect([path, header('cache-control')]).toEqual([path, 'no-cache']);
    expect(header('x-content-type-options')).toBe('nosniff');
    expect(header('content-type')).toMatch(/^text\/(html|plain); charset=utf-8$/);
  }

  // The name of a built script is taken from the page. If none is found, the address becomes "/",
  // whose no-cache header fails the next check.
  const [script = ''] = /assets\/\w+[^"]+\.js/.exec(await readFileOf('index.html')) ?? [];
  const { header } = await read(`/${script}`);
  expect(header('cache-control')).toMatch('immutable');
  expect(header('content-encoding')).toBe('gzip');
  expect((await read('/assets/of-an-older-release.js')).answer.status).toBe(404);

  for (const path of ['/version.json', '/examples/updates.json', '/examples/TAVRIN.scriptable']) {
    expect([path, (await read(path)).header('access-control-allow-origin')]).toEqual([path, '*']);
  }

  const { host } = new URL(origin);
  // The echo shows the address after nginx has rewritten it: /api gains a slash, and /api/v1/tasks
  // arrives under the path of the backend's function, with its query.
  for (const [path, told] of [
    ['/api/link-metadata?url=a', `service ${host} /api/link-metadata?url=a`],
    ['/api', `service ${host} /api/`],
    ['/api/v1/tasks?limit=5', 'backend /functions/v1/tasks-api/v1/tasks?limit=5'],
    ['/mcp', 'backend /functions/v1/tasks-api/mcp'],
  ] as const) {
    expect((await read(path)).text).toBe(told);
  }
});

/** Starts nginx as for a site with accounts, with servers of this test behind it. */
async function startNginx(): Promise<string> {
  const service = await listen((host, url) => `service ${host} ${url}`);
  const backend = await listen((_host, url) => `backend ${url}`);
  const port = await findPort();
  // Only the first IPv6 listen line is removed. The expression with # turns on settings that are
  // commented out: "#location" loses its mark, while "# Some words" stays a comment, because a
  // space and a letter follow the mark.
  const site = (await readFile('scripts/nginx.conf', 'utf8'))
    .replace(/^ *listen \[.*\n/m, '')
    .replace('listen 80', `listen 127.0.0.1:${port}`)
    .replace('/var/www/tavrin', PAGES)
    .replace('127.0.0.1:4180', service)
    .replace(/^( *)#(?! \w)/gm, '$1')
    .replace('https://PROJECT.supabase.co', `http://${backend}`);

  const folder = resolve('.cache/nginx');
  await mkdir(folder, { recursive: true });
  // nginx would otherwise use the temporary folders it was built with, which an ordinary user
  // often can't write to.
  const temporary = ['client_body', 'proxy', 'fastcgi', 'scgi', 'uwsgi']
    .map((name) => `${name}_temp_path ${folder}/${name};`)
    .join(' ');
  // With daemon and master process off, the spawned process is the server itself, so killing it
  // leaves nothing behind.
  await writeFile(
    `${folder}/nginx.conf`,
    `daemon off; master_process off; pid ${folder}/pid; error_log stderr crit; events {}
    http { include /etc/nginx/mime.types; default_type application/octet-stream; gzip on;
    access_log off; ${temporary} ${site} }`,
  );
  const server = spawn(String(nginx), ['-p', folder, '-c', `${folder}/nginx.conf`], {
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  onTestFinished(() => void server.kill());
  const origin = `http://127.0.0.1:${port}`;
  // A refused connection yields the exit code, which is null while nginx is still starting. If
  // nginx has ended, the failed poll reports its code.
  await expect
    .poll(() =>
      fetch(origin).then(
        ({ ok }) => ok,
        () => server.exitCode,
      ),
    )
    .toBe(true);
  return origin;
}

async function listen(answer: (host: string, url: string) => string): Promise<string> {
  const server = createServer(({ headers, url = '' }, response) => {
    response.end(answer(String(headers.host), url));
  }).listen(0, '127.0.0.1');
  // The address, and with it the port chosen by the system for 0, is known only once the server
  // listens.
  await once(server, 'listening');
  onTestFinished(() => void server.close());
  return `127.0.0.1:${(server.address() as AddressInfo).port}`;
}

/**
 * Lets the system choose a port, then waits until the socket has closed, as nginx could not bind
 * the port before.
 */
async function findPort(): Promise<number> {
  const socket = createSocket().listen(0, '127.0.0.1');
  await once(socket, 'listening');
  const { port } = socket.address() as AddressInfo;
  socket.close();
  await once(socket, 'close');
  return port;
}

import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { promisify } from 'node:util';

export type Screen = Awaited<ReturnType<typeof openScreen>>;

/** Starts a virtual screen with a mouse, and a home folder where its programs save their files. */
export async function openScreen() {
  const server = startProgram('Xvfb', ['-displayfd', '1', '-screen', '0', '1600x1400x24']);
  const [display] = await once(createInterface(server.stdout), 'line');
  const home = await mkdtemp(join(tmpdir(), 'tavrin-browser-'));
  const downloads = join(home, 'Downloads');
  await mkdir(downloads);
  await writeFile(join(home, 'user-dirs.dirs'), `XDG_DOWNLOAD_DIR="${downloads}"`);
  const env = { ...process.env, DISPLAY: `:${display}`, HOME: home, XDG_CONFIG_HOME: home };

  return {
    home,
    /** Starts a program that shows its windows on this screen. */
    start: (program: string, args: string[]) => startProgram(program, args, env),
    /** Runs commands of `xdotool`, such as `mousemove 10 20 click 1`. */
    moveMouse: (commands: string) => promisify(execFile)('xdotool', commands.split(' '), { env }),
    async readDownloads(): Promise<string[]> {
      const files = await readdir(downloads);
      // A browser may rename a file between the two reads, once it is complete.
      return Promise.all(
        files.map((file) => readFile(join(downloads, file), 'utf8').catch(() => '')),
      );
    },
    async close() {
      server.kill();
      await rm(home, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** Starts a program that is ended together with this process. */
function startProgram(program: string, args: string[], env = process.env) {
  const child = spawn(program, args, { env, stdio: ['ignore', 'pipe', 'pipe'] });
  process.once('exit', () => child.kill());
  // The program would stop if nothing read its output.
  child.stdout.resume();
  child.stderr.resume();
  return child;
}

/*
 * Tests the updater that replaces the whole application, from the signed release document to the
 * command that would start the installer. Each test publishes an installer in a temporary folder
 * and serves it to a client that believes it runs version 1.9.4. The application is a plain object
 * whose quit calls the listeners, and the launch function only records its command. The tests then
 * look at the events that were heard and at what was launched; on macOS they also run the recorded
 * command.
 */
import { spawnSync } from 'node:child_process';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startReleaseServer } from '../../../dev/updates/releaseServer';
import { makeInstallerRelease } from '../../../scripts/release/makeInstallerRelease';
import { createReleaseKey } from '../../../scripts/release/signing';
import { createFullUpdater } from './full-updater';

async function open(platform: 'win32' | 'darwin', version = '1.9.5') {
  const kind = `${platform}-x64`;
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-full-'));
  const resources = join(folder, 'Tavrin.app', 'Contents', 'Resources');
  mkdirSync(join(resources, 'shell'), { recursive: true });
  const release = join(folder, 'release');
  const keyFile = join(folder, 'key.pem');
  const publicKey = createReleaseKey(keyFile);
  const file = join(folder, 'new version');
  writeFileSync(file, 'The new version');
  // Can be called again within a test to put another version, or one for another kind of build,
  // into the same folder under the same key.
  const publish = (version: string, forKind: string = kind) =>
    makeInstallerRelease({ kind: forKind, file, folder: release, keyFile, version });
  publish(version);
  const server = await startReleaseServer(release);
  onTestFinished(() => {
    server.close();
    rmSync(folder, { recursive: true });
  });
  const config = { publicKey, baseURL: server.address };
  writeFileSync(join(resources, 'shell', 'delta-config.json'), JSON.stringify(config));

  const listeners: (() => void)[] = [];
  const quit = () => {
    for (const hear of listeners) hear();
  };
  // Ignores the name of the event, which is enough because the updater listens to the application
  // for `quit` alone.
  const on = (_event: string, listener: () => void) => {
    listeners.push(listener);
    return () => {};
  };
  const application = { platform, arch: 'x64', version: '1.9.4', locale: 'en-US', on, quit };
  const folders = { data: join(folder, 'data', 'Tavrin'), application: resources, resources };
  const launch = vi.fn();
  const runtime = { application, folders, network: { fetch } };
  const client = createFullUpdater({ runtime }, launch);
  const heard: string[] = [];
  // Leaves out `checking` and `progress`, so that the tests can compare the whole list without
  // depending on how a download is split.
  for (const event of ['unavailable', 'available', 'downloaded', 'error'] as const) {
    client.on(event, () => heard.push(event));
  }
  return { client, launch, heard, quit, release, folder, file, publish };
}

test.each([
  ['at the next quit', false, []],
  ['at once, and opens it again', true, ['--force-run']],
])('on Windows a new version is installed %s', async (_when, atOnce, reopen) => {
  const { client, launch, heard, quit } = await open('win32');
  await client.checkForUpdates();
  // The check answers before the download is done, so the events have to be polled.
  await expect.poll(() => heard).toEqual(['available', 'downloaded']);
  // Both ways end in the same quit listener. Only quitAndInstall asks for the application to be
  // opened again.
  if (atOnce) client.quitAndInstall();
  else quit();
  // If nothing was launched, taking the empty list apart throws, and the test fails here.
  const [[installer, ...given]] = launch.mock.calls[0] ?? [];
  expect(given).toEqual(['--updated', '/S', ...reopen]);
  expect(readFileSync(installer, 'utf8')).toBe('The new version');
});

// The same version, an older one, and a newer one that is refused because its hyphen marks a
// prerelease.
test.each(['1.9.4', '1.9.3', '2.0.0-beta.1'])('version %s is none to install', async (version) => {
  const { client, launch, heard, quit } = await open('win32', version);
  expect(await client.checkForUpdates()).toBeNull();
  quit();
  expect(heard).toEqual(['unavailable']);
  expect(launch).not.toHaveBeenCalled();
});

test('an installer that nobody has signed is never started', async () => {
  const { client, launch, heard, quit, release } = await open('win32');
  // Has 15 characters, just like the text it replaces, so the size fits and only the checksum can
  // refuse it.
  writeFileSync(join(release, 'new version'), 'The bad version');
  await client.checkForUpdates();
  await expect.poll(() => heard).toEqual(['available', 'error']);
  quit();
  expect(launch).not.toHaveBeenCalled();
});

test('an installer for another kind of build is never started', async () => {
  const { client, launch, heard, quit, release, publish } = await open('win32');
  publish('1.9.5', 'darwin-x64');
  // The document is signed with the right key and merely lies under the wrong name. Only the kind
  // written inside it tells the difference.
  renameSync(join(release, 'darwin-x64.json'), join(release, 'win32-x64.json'));
  await expect(client.checkForUpdates()).rejects.toThrow('another kind of build');
  quit();
  // The check has to reject before it announces the version, so not even `available` is heard.
  expect(heard).toEqual([]);
  expect(launch).not.toHaveBeenCalled();
});

test('a downloaded version is installed at the next quit, even if the one after it fails', async () => {
  const { client, launch, heard, quit, release, file, publish } = await open('win32');
  await client.checkForUpdates();
  await expect.poll(() => heard).toContain('downloaded');
  writeFileSync(file, 'The next version');
  publish('1.9.6');
  // Again as long as the text that was published, 16 characters, so that version 1.9.6 fails by
  // its checksum.
  writeFileSync(join(release, 'new version'), 'The bad version!');
  await client.checkForUpdates();
  await expect.poll(() => heard).toContain('error');
  // Neither version may displace 1.9.5, which is ready. The server now holds other contents under
  // the installer's name, so the file that is already on disk has to serve.
  for (const version of ['1.9.4-beta.1', '1.9.3']) {
    writeFileSync(file, 'An old version');
    publish(version);
    await client.checkForUpdates();
  }
  await expect.poll(() => heard.at(-1)).toBe('downloaded');
  quit();
  const [[installer]] = launch.mock.calls[0] ?? [];
  expect(readFileSync(installer, 'utf8')).toBe('The new version');
});

test.each([
  ['takes the place of the old one', {}, 'The new version'],
  ['that is damaged leaves the old one', { codesign: 'exit 1' }, 'The old version'],
  ['that may not be written there leaves the old one', { mktemp: 'exit 1' }, 'The old version'],
])('on macOS an application %s', async (_what, faults, content) => {
  const { client, launch, heard, folder } = await open('darwin');
  const app = join(folder, 'Tavrin.app');
  writeFileSync(join(app, 'program'), 'The old version');
  await client.checkForUpdates();
  await expect.poll(() => heard).toContain('downloaded');
  client.quitAndInstall();

  const programs = join(folder, 'programs');
  const opened = join(folder, 'opened');
  // Small scripts take the place of the system's programs. The one for ditto turns the downloaded
  // file into an application whose `program` holds its text, and the one for open leaves a file as
  // a sign. The faults come last, so they replace a script of the same name.
  const scripts = {
    ditto: 'mkdir -p "$4/Tavrin.app" && cp "$3" "$4/Tavrin.app/program"',
    codesign: 'exit 0',
    open: `touch "${opened}"`,
    ...faults,
  };
  mkdirSync(programs);
  for (const [name, script] of Object.entries(scripts)) {
    writeFileSync(join(programs, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
  }
  const [[program, ...given], values] = launch.mock.calls[0] ?? [];
  // The folder with the scripts comes first, so they are found before the system's own programs.
  const PATH = programs + delimiter + process.env.PATH;
  spawnSync(program, given, { env: { ...values, PATH, TAVRIN_PROCESS: '99999999' } });
  expect(readFileSync(join(app, 'program'), 'utf8')).toBe(content);
  // Holds for the failures too: the user gets an application back, be it the old or the new one.
  expect(existsSync(opened)).toBe(true);
  // No temporary folder may stay beside the application, whichever way the installation went.
  expect(readdirSync(folder).filter((name) => name.startsWith('.TAVRIN'))).toEqual([]);
});

/*
 * Looks for a newer version of the whole application, downloads its installer, and starts that
 * when the application quits. A check reads one signed document for this platform and processor,
 * compares versions, and begins a download that it doesn't wait for, so later news arrives as
 * events. A complete download is kept in `ready`, which both the next check and the quit listener
 * consult. An update thus goes through check, download and quit in this order, and a quit without
 * a finished download installs nothing.
 */
import { readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { compareVersions } from '../../src/utils/compareVersions';
import { isRecord } from '../../src/utils/isRecord';
import { createEvents } from '../runtime/createEvents';
import type { Application, Network } from '../runtime/desktopRuntime';
import { normalizeDesktopLocale } from '../texts/desktop-locale';
import { allowedURL, downloadDelta, readSmall } from './delta-download';
import { isHash, isWhole, MAX_ENVELOPE_SIZE, openSigned } from './delta-protocol';
import { getInstallCommand, launchDetached } from './run-installer';
import type { UpdateClient, UpdateEvents } from './update-client';
import { getUpdateFiles, readDeltaConfig, type UpdateFolders } from './update-files';

/** The signed document that names the newest installer for a kind of build. */
export type FullRelease = {
  schema: 1;
  /** Platform and processor, such as `win32-x64`. Documents up to version 1.9.4 lack it. */
  kind?: string;
  version: string;
  /**
   * Resolved against the base address from the config, and has to pass allowedURL before anything
   * is fetched.
   */
  url: string;
  /**
   * In bytes, from 1 to MAX_INSTALLER_SIZE.
   */
  size: number;
  /**
   * Checks the download and also names its file in the cache.
   */
  sha256: string;
  notes: { zh: string; en: string };
};

export type FullUpdaterDeps = {
  runtime: {
    application: Pick<Application, 'platform' | 'arch' | 'version' | 'locale' | 'on' | 'quit'>;
    folders: UpdateFolders;
    network: Pick<Network, 'fetch'>;
  };
};

/**
 * One gibibyte, or 1,073,741,824 bytes. A document that announces more is refused before its
 * download starts.
 */
const MAX_INSTALLER_SIZE = 2 ** 30;
/**
 * One hour.
 */
const DOWNLOAD_TIMEOUT_MS = 3_600_000;

/** Downloads the installer of a newer version and starts it once the application has quit. */
export function createFullUpdater(
  { runtime: { application, folders, network } }: FullUpdaterDeps,
  launch: (command: string[], values: Record<string, string>) => void = launchDetached,
): UpdateClient {
  const files = getUpdateFiles(folders);
  const isWindows = application.platform === 'win32';
  const events = createEvents<UpdateEvents>();
  // Keeps a second check from starting another download beside the first. That check still
  // announces the version, but its download is dropped.
  let isDownloading = false;
  /** The newest version that was downloaded, and its installer. */
  let ready: { release: FullRelease; file: string } | null = null;
  // Makes the next quit install even if autoInstallOnAppQuit is off, and has the application
  // opened afterwards.
  let shouldInstall = false;

  const client: UpdateClient = {
    logger: null,
    autoDownload: true,
    autoInstallOnAppQuit: true,
    allowPrerelease: false,
    on: events.on,

    async checkForUpdates() {
      events.emit('checking');
      const { baseURL, publicKey } = readDeltaConfig(files.config);
      const kind = `${application.platform}-${application.arch}`;
      const address = allowedURL(`${kind}.json`, baseURL);
      const envelope = await readSmall(address, MAX_ENVELOPE_SIZE, network.fetch);
      // The signature is checked first, so readRelease only sees contents that were signed with
      // the key from the config.
      const offered = readRelease(openSigned(envelope, publicKey));
      // An equal version passes the last test on purpose. With 1.9.4 running and 1.9.5 ready,
      // 1.9.6 and 1.9.5 count as newer, while 1.9.3 doesn't.
      const isNewer =
        compareVersions(offered.version, application.version) > 0 &&
        (client.allowPrerelease || !offered.version.includes('-')) &&
        !(ready && compareVersions(offered.version, ready.release.version) < 0);
      // A server that offers an older document again doesn't take away a version that is ready.
      const release = isNewer ? offered : ready?.release;
      if (!release) {
        // Nothing is ready and nothing is offered, so installers left from earlier runs have no
        // more use.
        await removeInstallers();
        events.emit('unavailable');
        return null;
      }
      // Comes after the comparison of versions, so an old document that lacks the kind still ends
      // as `unavailable`. A newer one without it is refused here.
      if (release.kind !== kind) throw new Error('Release for another kind of build');
      events.emit('available', describe(release));
      // Not awaited, so the check answers at once. The download catches its own errors and reports
      // them as an event, which leaves no rejection unhandled.
      if (client.autoDownload) void download(release, baseURL);
      return describe(release);
    },

    quitAndInstall() {
      shouldInstall = true;
      application.quit();
    },
  };

  // The notes come in two languages, and a locale that isn't normalized to `en` gets the Chinese
  // ones.
  const describe = ({ version, url, notes }: FullRelease) => ({
    version,
    files: [{ url }],
    releaseNotes: normalizeDesktopLocale(application.locale) === 'en' ? notes.en : notes.zh,
  });

  async function download(release: FullRelease, baseURL: string) {
    if (isDownloading) return;
    isDownloading = true;
    // With the checksum in its name, the same release leads to the same file again, and two
    // releases can't overwrite each other.
    const file = join(files.cache, `installer-${release.sha256}${isWindows ? '.exe' : '.zip'}`);
    client.logger?.info(`Downloading ${release.url}`);
    try {
      // The last installer stays until the new one is complete.
      await removeInstallers(file, ready?.file);
      await downloadDelta({
        ...release,
        url: allowedURL(release.url, baseURL),
        file,
        timeoutMs: DOWNLOAD_TIMEOUT_MS,
        fetcher: network.fetch,
        progress: createProgress(release.size),
      });
      // Replaced only after the download has succeeded. If it fails, the version that was ready
      // before can still be installed.
      ready = { release, file };
      events.emit('downloaded', describe(release));
    } catch (error) {
      events.emit('error', error as Error);
    } finally {
      isDownloading = false;
    }
  }

  /** Reports the download at each tenth, which is enough for the log. */
  function createProgress(size: number) {
    const start = performance.now();
    let next = 0;
    return (fraction: number) => {
      if (fraction < next) return;
      // Counts from the fraction just reported, not from fixed marks. After a report at 0.03 the
      // next one comes at 0.13 or later, so 0.12 is passed over.
      next = fraction + 0.1;
      const seconds = (performance.now() - start) / 1000;
      const bytesPerSecond = Math.round((fraction * size) / seconds);
      events.emit('progress', { percent: fraction * 100, bytesPerSecond });
    };
  }

  async function removeInstallers(...kept: (string | undefined)[]) {
    // A cache folder that can't be read, for instance because it doesn't exist yet, counts as
    // empty.
    const names = await readdir(files.cache).catch(() => []);
    const installers = names.filter((name) => name.startsWith('installer-'));
    for (const file of installers.map((name) => join(files.cache, name))) {
      // An undefined entry in `kept` equals no path, so callers may pass `ready?.file` while
      // nothing is ready.
      if (!kept.includes(file)) await rm(file);
    }
  }

  // The one place where an installer is started, reached by an ordinary quit as well as by
  // quitAndInstall.
  application.on('quit', () => {
    if (!ready || !(shouldInstall || client.autoInstallOnAppQuit)) return;
    client.logger?.info(`Installing ${ready.file}`);
    const { command, values } = getInstallCommand(application.platform, {
      installer: ready.file,
      application: files.appPath,
      isToOpen: shouldInstall,
    });
    launch(command, values);
    // If something has kept the application from quitting, the next quit must not install again.
    ready = null;
  });

  return client;
}

function readRelease(value: unknown): FullRelease {
  // A value that isn't a record becomes an empty one here, so it fails the test below with the
  // same error as a wrong document.
  const { schema, version, url, size, sha256, notes } = isRecord(value) ? value : {};
  const isSupported =
    schema === 1 &&
    typeof version === 'string' &&
    typeof url === 'string' &&
    isRecord(notes) &&
    isWhole(size, 1, MAX_INSTALLER_SIZE) &&
    isHash(sha256);
  if (!isSupported) throw new Error('Unsupported release');
  return value as FullRelease;
}

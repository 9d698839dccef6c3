import type { ImportMode } from '../../app/src/storage/backup';
import { isSyncInternalKey } from '../../app/src/storage/isSyncInternalKey';
import { SYNCED_STORAGE_KEYS } from '../../app/src/storage/syncKeys';
import { listUnsentKeys } from '../../app/src/sync/known/unsentChanges';
import { canonicalJson } from '../../app/src/sync/merge/canonicalJson';
import type { startBackend } from '../../dev/backend/startBackend';
import { createDevice, type Device } from './createDevice';
import { createStory, readTasks } from './createStory';
import { createTime } from './createTime';
import type { DeviceWindow, RunPage } from './openWindow';
import { pickFrom } from './pickFrom';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/**
 * How far the devices' clocks are ahead. No two ever show the same time, so that no two records get the same id.
 */
const CLOCKS = [0, 3 * HOUR + 1, 2 - 5 * HOUR];

/** In characters: more than a device ever stores here. */
const ROOM = 1e9;

type Backend = Awaited<ReturnType<typeof startBackend>>;

/**
 * Lets three devices of one user do at random what devices do: edit, sync, go offline, crash and run full. Answers
 * what was lost, or differs between them, once they have all synced. The same seed does the same again.
 */
export async function playDevices(
  seed: number,
  steps: number,
  backend: Backend,
  runPage: RunPage,
): Promise<string[]> {
  const pick = pickFrom(seed);
  const time = createTime();
  const story = createStory();
  const signIn = (network = backend.handler) => backend.signIn(`${seed}@x.example`, network);
  const devices: Device[] = [];
  for (const ahead of CLOCKS) {
    const { handler: answer } = backend;
    const isOld = devices.length === 2 && pick([true, false]) === true;
    devices.push(await createDevice({ time, pick, runPage, answer, signIn, ahead, isOld }));
  }

  /** The backups that any of the devices has saved. */
  const backups: string[] = [];

  for (let step = 0; step < steps; step++) {
    happen(pick(devices) as Device, `n${step}`);
    await time.pass(pick([10, 10, 100, 3000, 40_000, 2 * MINUTE]) ?? 10);
  }

  for (const device of devices) {
    Object.assign(device, { faults: 0, room: ROOM, isSignedIn: true });
    for (const window of device.windows) window.crash();
    device.openWindow();
    device.connect(true);
  }
  // Several rounds, since what the last device sends has to reach the first as well.
  for (const device of [...devices, ...devices, ...devices]) {
    for (const { page } of device.windows) void page.sync();
    await time.pass(5 * MINUTE);
  }
  const [texts = new Map()] = devices.map(({ texts }) => texts);
  return [
    ...story.findFaults(texts),
    ...findDifferences(devices, await readCloud(await signIn())),
    ...findUnsent(devices),
  ];

  function happen(device: Device, name: string) {
    const window = pick([...device.windows]) ?? device.openWindow();
    const act = () => {
      const before = new Map(device.texts);
      // If the window crashes during the step, the step throws.
      try {
        window.page.act(name, pick);
      } catch {}
      const isHindered = !device.windows.has(window) || device.room < ROOM;
      const now = isHindered ? 0 : device.now();
      story.note(before, device.texts, { now, isOld: device.isOld });
    };
    const events: (() => unknown)[] = [
      ...Array(12).fill(act),
      () => window.page.sync(),
      () => backups.push(writeBackup(device.texts)),
      () => importBackup(device, window, pick(backups), pick(['merge', 'overwrite'] as const)),
      () => (device.isSignedIn ? device.signOut(pick([true, false]) ?? true) : device.signIn()),
      () => device.isSignedIn || device.signIn(),
      () => window.reload(),
      () => window.crash(),
      () => window.crashAfter(pick([0, 1, 2, 5, 9]) ?? 0),
      () => window.show(pick([true, false]) ?? true),
      () => device.windows.size < 2 && device.openWindow(),
      () => device.connect(!device.isOnline),
      () => device.connect(true),
      () => Object.assign(device, { faults: pick([0, 0, 3, 6]) }),
      () => Object.assign(device, { room: pick([device.countUsed() + 300, ROOM]) }),
    ];
    pick(events)?.();
  }

  async function importBackup(
    device: Device,
    window: DeviceWindow,
    file: string | undefined,
    mode: ImportMode = 'merge',
  ) {
    // A broken import is undone from a cache, which these devices don't have. So none may break off.
    if (!file || device.room < ROOM) return;
    window.crashAfter(Number.POSITIVE_INFINITY);
    // An empty backup is refused.
    const before = await window.page.importBackup(file, mode).catch(() => null);
    if (!before) return;
    const known = new Map([...before].map(([key, text]) => [key, text ?? 'null']));
    const stood = new Map(readTasks(known).map(({ task }) => [task.id, task]));
    const given = readTasks(new Map(Object.entries(JSON.parse(file))));
    const times = new Map(given.map(({ task }) => [task.id, task.updatedAt]));
    story.note(known, device.texts, {
      now: 0,
      isOld: true,
      isChange: ({ id, updatedAt }) =>
        times.get(id) !== updatedAt && (mode === 'overwrite' || !stood.has(id)),
    });
    window.reload();
  }
}

const writeBackup = (texts: ReadonlyMap<string, string>) =>
  JSON.stringify(
    Object.fromEntries([...texts].filter(([key]) => /^nefo-/.test(key) && !isSyncInternalKey(key))),
  );

async function readCloud(client: Awaited<ReturnType<Backend['signIn']>>) {
  const request = { p_request: { hashes: null }, p_transfer: null, p_offset: 0 };
  const { data } = await client.rpc('pull_sync_page', request);
  return data.result.data;
}

function findDifferences(devices: readonly Device[], cloud: Record<string, unknown>): string[] {
  return SYNCED_STORAGE_KEYS.flatMap((key) => {
    // This key only holds the times of changes, by which a merge decides.
    if (key === 'nefo-sync-meta') return [];
    const [one = '', ...others] = devices.map(({ texts }) => describe(texts.get(key)));
    // The order of records in the cloud doesn't count, since devices sort what they download.
    const values = [sortEntries(one), sortEntries(describe(JSON.stringify(cloud[key] ?? null)))];
    if (others.every((other) => other === one) && values[0] === values[1]) return [];
    return [`${key} differs: ${[one, ...others, values[1]].join('\n')}`];
  });
}

const findUnsent = (devices: readonly Device[]): string[] =>
  devices.flatMap(({ texts }, index) => {
    const keys = listUnsentKeys({ getItem: (key) => texts.get(key) ?? null });
    return keys.map((key) => `Device ${index} takes ${key} for unsent`);
  });

/** An empty list is the same as none. */
function describe(text = 'null'): string {
  const value = canonicalJson(JSON.parse(text));
  return ['[]', '{}'].includes(value) ? 'null' : value;
}

function sortEntries(text: string): string {
  const value = JSON.parse(text);
  return Array.isArray(value) ? value.map(canonicalJson).sort().join() : text;
}

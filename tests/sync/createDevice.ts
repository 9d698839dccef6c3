import type { SupabaseClient } from '@supabase/supabase-js';
import { createLocks } from './createLocks';
import type { Time } from './createTime';
import { type DeviceWindow, openWindow, type RunPage } from './openWindow';
import type { PickOne } from './pickFrom';
import type { PageOptions } from './startSync';

type Handler = (request: Request) => Promise<Response>;

type DeviceOptions = {
  time: Time;
  pick: PickOne;
  runPage: RunPage;
  /** The backend itself, without the device's faulty network. */
  answer: Handler;
  signIn: (network: Handler) => Promise<SupabaseClient>;
  /** How far the device's clock is ahead, in milliseconds. */
  ahead: number;
  isOld: boolean;
};

export type Device = Awaited<ReturnType<typeof createDevice>>;

/** A computer or a phone of the user's: one storage, one clock and one network for all of its windows. */
export async function createDevice({
  time,
  pick,
  runPage,
  answer,
  signIn,
  ahead,
  isOld,
}: DeviceOptions) {
  const downloads = new Map<string, unknown>();
  const device = {
    time,
    pick,
    runPage,
    isOld,
    account: {} as Pick<PageOptions, 'supabase' | 'userId'>,
    /** Each sign-in stores this choice. Without it, a device keeps no notes for merges after an import. */
    texts: new Map([['nefo-remember-me', 'true']]),
    checkpoints: {
      get: async (key: string) => structuredClone(downloads.get(key)),
      set: async (key: string, value: unknown) => downloads.set(key, structuredClone(value)),
      delete: async (key: string) => downloads.delete(key),
    },
    locks: createLocks(),
    windows: new Set<DeviceWindow>(),
    isSignedIn: true,
    isOnline: true,
    /** How many of ten requests go wrong. */
    faults: 0,
    /** How many characters the device's storage takes. */
    room: 1e9,

    now: () => time.now() + ahead,
    network,
    countUsed: () =>
      [...device.texts].reduce((sum, [key, text]) => sum + key.length + text.length, 0),
    openWindow: (): DeviceWindow => openWindow(device),
    signIn() {
      device.isSignedIn = true;
      for (const { page } of device.windows) page.signIn();
    },
    signOut(isPatient: boolean) {
      device.isSignedIn = false;
      for (const { page } of device.windows) void page.signOut(isPatient);
    },
    connect(isOnline: boolean) {
      device.isOnline = isOnline;
      for (const window of device.windows) window.tell(isOnline ? 'online' : 'offline');
    },
  };
  const supabase = await signIn(network);
  const { data } = await supabase.auth.getSession();
  device.account = { supabase, userId: data.session?.user.id ?? '' };
  return device;

  async function network(request: Request): Promise<Response> {
    const hasFault = (pick(TEN) ?? 0) < device.faults;
    const fault = hasFault ? pick(FAULTS) : undefined;
    if (!device.isOnline || fault === 'lost') throw new TypeError('Failed to fetch');
    if (fault === 'refused') return new Response('Bad gateway', { status: 502 });
    const response = await time.work(() => answer(request));
    if (fault === 'closed') for (const window of [...device.windows]) window.crash();
    if (fault === 'slow') {
      await new Promise<void>((arrive) => {
        time.startTimer(arrive, pick([900, 15_000, 70_000]));
      });
    }
    if (!device.isOnline || fault === 'unanswered') throw new TypeError('Failed to fetch');
    if (fault !== 'cut') return response;
    const text = await response.text();
    const end = Math.floor((text.length * (pick(TEN) ?? 0)) / TEN.length);
    return new Response(text.slice(0, end), response);
  }
}

const TEN = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9];
const FAULTS = ['lost', 'refused', 'slow', 'unanswered', 'cut', 'closed'] as const;

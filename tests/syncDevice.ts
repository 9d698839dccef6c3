import type { SupabaseClient } from '@supabase/supabase-js';
import type { SyncedStorageKey } from '../app/src/storage/syncKeys';
import { withNewTime } from '../app/src/storage/userChanges';
import { createSyncEngine } from '../app/src/sync/engine/createSyncEngine';
import type { SyncStatusAction, SyncToastDetail } from '../app/src/sync/known/syncTypes';
import type { PatchRequest } from '../app/src/sync/known/wireRecords';

/** One window with its own sync engine. Windows of one device share `texts`, their page storage. */
export async function openSyncDevice(supabase: SupabaseClient, texts = new Map<string, string>()) {
  const { data } = await supabase.auth.getSession();
  const userId = data.session?.user.id ?? '';
  const storage = {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => void texts.set(key, text),
    removeItem: (key: string) => void texts.delete(key),
    keys: () => [...texts.keys()],
    hasRoom: () => true,
  };
  const device = {
    texts,
    toasts: [] as SyncToastDetail[],
    actions: [] as SyncStatusAction[],
    /** The requests that the engine sends while the page closes. */
    beacons: [] as [request: PatchRequest, accessToken: string][],
    timers: new Map<() => void, number>(),
    isOnline: true,
    isSyncEnabled: true,
    now: () => Date.now(),

    read: (key: SyncedStorageKey) => JSON.parse(texts.get(key) ?? 'null'),

    /** Changes a record in this window, as the user does. */
    write(key: SyncedStorageKey, value: unknown) {
      if (value === null) texts.delete(key);
      else texts.set(key, JSON.stringify(value));
      const times = withNewTime(storage.getItem('nefo-sync-meta'), key, device.now());
      texts.set('nefo-sync-meta', times);
      engine.context.markSyncKeyDirty(key);
    },

    /** Runs all waiting timers and returns the time that each was set to. */
    async passTime() {
      const due = [...device.timers];
      device.timers.clear();
      for (const [run] of due) run();
      await new Promise((resolve) => setTimeout(resolve));
      return due.map(([, milliseconds]) => milliseconds);
    },
  };
  const engine = createSyncEngine({
    supabase,
    userId,
    storage,
    now: () => device.now(),
    isOnline: () => device.isOnline,
    isSyncEnabled: () => device.isSyncEnabled,
    sendBeacon: (...sent) => device.beacons.push(sent),
    dispatch: (action) => device.actions.push(action),
    showToast: (detail) => device.toasts.push(detail),
    startTimer(run, milliseconds) {
      device.timers.set(run, milliseconds);
      return () => device.timers.delete(run);
    },
  });
  engine.start();
  return Object.assign(device, { engine, storage });
}

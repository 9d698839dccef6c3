export type SyncToastDetail = {
  kind: 'success' | 'error' | 'no_change';
  direction?: 'pull' | 'push';
  count?: number;
  /** What was carried, by area. */
  categories?: readonly { id: string; count: number }[];
  reason?: string;
  /** The change could not be saved on this device. */
  scope?: 'local';
};

declare global {
  interface WindowEventMap {
    'nefo-sync-toast': CustomEvent<SyncToastDetail | null>;
  }
}

/** Tells the user that something could not be saved on this device. */
export function reportLocalFailure(error: unknown) {
  const reason = error instanceof Error ? error.message : String(error);
  const detail: SyncToastDetail = { kind: 'error', scope: 'local', reason };
  window.dispatchEvent(new CustomEvent('nefo-sync-toast', { detail }));
}

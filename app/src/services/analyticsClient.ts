import { readText, writeText } from '../storage/storedText';
import { createUuid } from '../utils/createUuid';
import type { AnalyticsEvent } from './analytics';

type Deps = {
  url: string;
  key: string;
  track: (event: string, properties: AnalyticsEvent['properties']) => void;
  onBlocked: () => void;
};

export type AnalyticsClient = ReturnType<typeof createAnalyticsClient>;

export function createAnalyticsClient({ url, key, track, onBlocked }: Deps) {
  const device = readText(DEVICE_KEY) ?? createUuid();
  writeText(DEVICE_KEY, device);
  let user: string | undefined;

  track('page_viewed', { page: pageAddress() });
  // The extension does not track clicks, as nobody expects that of an extension.
  if (!location.protocol.includes('extension')) {
    document.addEventListener('click', ({ target }) => trackClick(target as Element), true);
  }

  return { send, identify };

  async function send(event: AnalyticsEvent) {
    const body = JSON.stringify({ key, device, user, ...event });
    try {
      const response = await fetch(url, { ...REQUEST, body });
      if (!response.ok && (await response.text()).includes('blocked')) onBlocked();
    } catch {
      onBlocked();
    }
  }

  function identify(id: string) {
    user = id;
  }

  /** Sends no titles, labels or data attributes, as they may contain texts of the user. */
  function trackClick(target: Element) {
    const control = target.closest('a, button, input, select, textarea, [class*="analytics-"]');
    if (!control || control.closest('.ph-no-capture')) return;
    track('control_clicked', {
      element: control.localName,
      name: [...control.classList].find((name) => name.startsWith('analytics-')),
      module: control.closest('[data-dashboard-card]')?.getAttribute('data-dashboard-card'),
    });
  }
}

// Without the prefix of the user's data, so that no backup copies it to another device.
const DEVICE_KEY = 'tavrin-analytics-device';

const REQUEST: RequestInit = {
  method: 'POST',
  // Lets the request finish even if the page is closed.
  keepalive: true,
  credentials: 'omit',
  referrerPolicy: 'no-referrer',
};

/** Leaves out queries and fragments, which may hold secrets, and paths of local files. */
function pageAddress(): string {
  const { protocol, origin, pathname } = location;
  return protocol.startsWith('http') ? origin + pathname : protocol;
}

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
  // Nobody expects a browser extension to watch clicks.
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

  /** Titles, labels and data attributes may repeat what the user wrote, so only our own names count. */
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

// Outside the family of the user's data, so that no backup takes it to another device.
const DEVICE_KEY = 'tavrin-analytics-device';

const REQUEST: RequestInit = {
  method: 'POST',
  // What is on its way still arrives when the page closes.
  keepalive: true,
  credentials: 'omit',
  referrerPolicy: 'no-referrer',
};

/** Queries and fragments may hold secrets, and the path of a local file the name of its owner. */
function pageAddress(): string {
  const { protocol, origin, pathname } = location;
  return protocol.startsWith('http') ? origin + pathname : protocol;
}

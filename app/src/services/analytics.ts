import '../bridge/desktopBridge';
import { reportLocalFailure } from '../storage/reportLocalFailure';
import { readText, writeText } from '../storage/storedText';
import type { AnalyticsClient } from './analyticsClient';
import { settings } from './settings';
import { whenIdle } from './whenIdle';

export type AnalyticsEvent = { event: string; properties: Record<string, unknown> };

type Address = Pick<typeof settings, 'analyticsUrl' | 'analyticsKey'>;

const CHOICE_KEY = 'nefo-send-stats';
const BLOCKED_KEY = 'nefo-analytics-blocked';

/** Links in e-mails open these pages with secrets in the address, so nothing is sent from them. */
export const isAccountPage = () => /^\/(login|register|reset-password)\/?$/.test(location.pathname);

/** Whether the user allows statistics, even if the service can't be reached. */
export const isAnalyticsAllowed = () => readText(CHOICE_KEY) !== 'false';

/** Sends statistics on how Tavrin is used, without anything that the user wrote. */
export const analytics = createAnalytics(settings);

export function createAnalytics({ analyticsUrl: url, analyticsKey: key }: Address) {
  const waiting: AnalyticsEvent[] = [];
  let starting: Promise<AnalyticsClient | null> | undefined;

  const service = {
    isBlocked: readText(BLOCKED_KEY, 'session') === 'true',
    init,
    scheduleInit,
    track,
    identify,
    setAnalyticsEnabled,
    isEnabled,
  };
  return service;

  /** Starts the client once per page. After a new permission, it starts with the next page. */
  async function init(): Promise<AnalyticsClient | null> {
    if (isAccountPage()) return null;
    starting ??= start().catch(block);
    return starting;
  }

  async function start() {
    if (!url || !key || !isEnabled()) return null;
    const { createAnalyticsClient } = await import('./analyticsClient');
    return createAnalyticsClient({ url, key, track, onBlocked: block });
  }

  function scheduleInit() {
    whenIdle(init);
  }

  function track(event: string, properties: AnalyticsEvent['properties'] = {}) {
    if (!isEnabled()) return;
    const platform = window.desktopBridge ? 'desktop' : 'web';
    const timestamp = new Date().toISOString();
    waiting.push({ event, properties: { ...properties, platform, timestamp } });
    sendWaiting().catch(block);
  }

  async function sendWaiting() {
    const client = await init();
    if (isAccountPage()) return;
    for (const event of waiting.splice(0)) if (isEnabled()) client?.send(event);
  }

  /** Adds the account's id to the following events. */
  function identify(id: string) {
    if (isEnabled()) init().then((client) => client?.identify(id));
  }

  function setAnalyticsEnabled(enabled: boolean) {
    try {
      writeText(CHOICE_KEY, String(enabled));
    } catch (error) {
      reportLocalFailure(error);
    }
    if (enabled) init();
  }

  function isEnabled(): boolean {
    return !service.isBlocked && navigator.doNotTrack !== '1' && isAnalyticsAllowed();
  }

  /** If something blocks the service, this tab sends nothing more. */
  function block(): null {
    service.isBlocked = true;
    writeText(BLOCKED_KEY, 'true', 'session');
    return null;
  }
}

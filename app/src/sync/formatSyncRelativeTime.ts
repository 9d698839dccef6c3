/*
 * Turns a stored time into a translated text by dividing the elapsed seconds by 60, 60 and 24,
 * rounding down each time. 90000 seconds become 1500 minutes, 25 hours and then "1 day".
 */
import type { TFunction } from 'i18next';

/** How long ago the last sync was, in the largest unit that fits. */
export function formatSyncRelativeTime(value: string | null | undefined, t: TFunction): string {
  const time = Date.parse(value ?? '');
  if (Number.isNaN(time)) return '';
  // A time in the future counts as zero seconds.
  const seconds = Math.max(0, Math.floor((Date.now() - time) / 1000));
  if (seconds < 10) return t('data.sync.relative.justNow');
  if (seconds < 60) return t('data.sync.relative.secondsAgo', { count: seconds });
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return t('data.sync.relative.minutesAgo', { count: minutes });
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return t('data.sync.relative.hoursAgo', { count: hours });
  return t('data.sync.relative.daysAgo', { count: Math.floor(hours / 24) });
}

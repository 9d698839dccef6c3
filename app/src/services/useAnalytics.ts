import { useSyncExternalStore } from 'react';
import { listenToStorage } from '../storage/storedText';
import { analytics, isAnalyticsAllowed } from './analytics';

/** The user's choice about statistics, which can also be changed while the service is blocked. */
export function useAnalytics() {
  const isEnabled = useSyncExternalStore(listenToStorage, isAnalyticsAllowed);
  return { track: analytics.track, setEnabled: analytics.setAnalyticsEnabled, isEnabled };
}

import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { CloudTaskApiState, KeyAction } from '../../../bridge/cloudTaskApi';
import { manageCloudTaskApi } from '../../../services/manageCloudTaskApi';

/** The user's key for tools outside. It is shown until the next action. */
export function useAccessKey() {
  const [state, setState] = useState<CloudTaskApiState | null>(null);
  const [busy, setBusy] = useState(true);
  const isInFlight = useRef(false);

  async function manage(action: KeyAction) {
    // A second press comes before the buttons are disabled.
    if (isInFlight.current) return;
    isInFlight.current = true;
    setBusy(true);
    setState(await manageCloudTaskApi(action).catch(() => UNAVAILABLE));
    isInFlight.current = false;
    setBusy(false);
  }

  const askForStatus = useEffectEvent(() => void manage('status'));
  useEffect(() => askForStatus(), []);

  const known = state && 'url' in state ? state : null;
  return {
    manage,
    busy,
    hasKey: Boolean(known?.enabled),
    token: (!busy && state?.success && known?.token) || '',
    // Also after an error: a key that cannot be shown is to be replaced.
    isReady: Boolean(known?.cloudReady),
    isAnswered: state !== null,
    error: state?.success === false ? state.error : undefined,
  };
}

const UNAVAILABLE = { success: false as const, error: 'api_unavailable' };

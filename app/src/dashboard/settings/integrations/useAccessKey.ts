import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { CloudTaskApiState, KeyAction } from '../../../bridge/cloudTaskApi';
import { manageCloudTaskApi } from '../../../services/manageCloudTaskApi';

/** The user's access key for other programs. A shown key disappears with the next action. */
export function useAccessKey() {
  const [state, setState] = useState<CloudTaskApiState | null>(null);
  const [busy, setBusy] = useState(true);
  const isInFlight = useRef(false);

  async function manage(action: KeyAction) {
    // A second press may come before the buttons are rendered as disabled.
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
    // Also true after an error, since a key that can't be shown can still be replaced.
    isReady: Boolean(known?.cloudReady),
    isAnswered: state !== null,
    error: state?.success === false ? state.error : undefined,
  };
}

const UNAVAILABLE = { success: false as const, error: 'api_unavailable' };

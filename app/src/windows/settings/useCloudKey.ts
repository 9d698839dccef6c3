import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { CloudTaskApiState } from '../../bridge/cloudTaskApi';
import { getDesktopBridge } from '../../bridge/pageHost';

type Known = Extract<CloudTaskApiState, { url: string }>;
type Action = 'status' | 'rotate' | 'revoke';
export type IntegrationTab = 'mcp' | 'api';

/** The access key for other programs. The main window keeps it, and this one shows it only once. */
export function useCloudKey() {
  const bridge = getDesktopBridge();
  const [state, setState] = useState<Known | null>(null);
  const [token, setToken] = useState('');
  const [activeTab, setActiveTab] = useState<IntegrationTab>('api');
  // The name of a text, or an error code without one.
  const [status, setStatus] = useState({ text: '', isError: false });
  const [busy, setBusy] = useState(false);
  const isInFlight = useRef(false);

  const say = (text: string, isError = false) => setStatus({ text, isError });

  async function manage(action: Action) {
    if (isInFlight.current) return;
    isInFlight.current = true;
    setBusy(true);
    say('loading');
    try {
      const answer = await bridge?.cloudTaskApiManage?.(action);
      if (answer?.success && 'url' in answer) {
        setState(answer);
        if (action !== 'status') setToken(answer.token ?? '');
        say(!answer.cloudReady ? 'cloudMissing' : answer.enabled ? 'ready' : 'disabled');
      } else {
        setState(null);
        setToken('');
        say(answer?.error ?? 'failed', true);
      }
    } catch {
      say('failed', true);
    }
    isInFlight.current = false;
    setBusy(false);
  }

  function refresh() {
    if (isInFlight.current) return;
    setToken('');
    void manage('status');
  }

  function selectTab(tab: IntegrationTab) {
    if (tab === activeTab) {
      if (!state) void manage('status');
      return;
    }
    setActiveTab(tab);
    // A key must not stay visible after the user leaves its tab, even if it is still being created.
    if (tab === 'mcp') setToken('');
    refresh();
  }

  async function copy(text: string) {
    const answer = await bridge?.clipboardWriteText?.({ text }).catch(() => null);
    if (answer?.success) say('copied');
    else say('failed', true);
  }

  const askForStatus = useEffectEvent(() => void manage('status'));
  useEffect(() => {
    // This runs when the panel becomes visible. The event also covers a press on the open tab.
    askForStatus();
    const hearTab = ({ detail }: DocumentEventMap['tavrin:settings-tab']) => {
      if (detail.tab === 'mcp') askForStatus();
    };
    const forget = () => {
      setToken('');
      setState(null);
    };
    document.addEventListener('tavrin:settings-tab', hearTab);
    window.addEventListener('pagehide', forget);
    return () => {
      document.removeEventListener('tavrin:settings-tab', hearTab);
      window.removeEventListener('pagehide', forget);
    };
  }, []);

  return { state, token, busy, status, activeTab, manage, refresh, selectTab, copy };
}

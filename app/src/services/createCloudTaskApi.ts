import type { CloudTaskApiState, KeyAction, KeyAnswer } from '../bridge/cloudTaskApi';
import '../bridge/desktopBridge';
import { CLOUD_MCP_URL, CLOUD_TASKS_API_URL } from './cloudApi';

const ACTIONS: readonly KeyAction[] = ['status', 'rotate', 'revoke', 'reveal'];

type Session = { user: { id: string } } | null;

type TaskApiClient = {
  auth: {
    getSession: () => Promise<{ data: { session: Session } }>;
    onAuthStateChange: (hear: (event: string, session: Session) => void) => unknown;
  };
  rpc: (
    name: string,
    parameters: Record<string, unknown>,
  ) => PromiseLike<{ data: unknown; error: unknown }>;
};

declare global {
  interface Window {
    /** The desktop application calls this in the main window, as its settings window has no session. */
    tavrinManageCloudTaskApi?: (action: KeyAction) => Promise<CloudTaskApiState>;
  }
}

/** Manages the user's key for the cloud task API, and keeps a new key while its user is signed in. */
export function createCloudTaskApi(client: TaskApiClient) {
  let known: { userId: string; token: string; createdAt?: string } | null = null;
  let userId: string | null = null;
  let signOuts = 0;

  client.auth.onAuthStateChange((event, session) => {
    const nextUserId = session?.user.id ?? null;
    if (event === 'SIGNED_OUT' || (userId && userId !== nextUserId)) {
      known = null;
      signOuts++;
    }
    userId = nextUserId;
  });

  if (window.desktopBridge) window.tavrinManageCloudTaskApi = manageCloudTaskApi;
  return manageCloudTaskApi;

  async function manageCloudTaskApi(action: KeyAction): Promise<CloudTaskApiState> {
    if (!ACTIONS.includes(action)) return refuse('invalid_action');
    const { session } = (await client.auth.getSession()).data;
    // Forgotten now, so that an answer that arrives during the change can't restore the old key.
    const changesKey = action === 'rotate' || action === 'revoke';
    if (changesKey || session?.user.id !== known?.userId) known = null;
    if (!session) return refuse('sign_in_required');

    userId = session.user.id;
    const signOutsBefore = signOuts;
    const { data, error } = await client.rpc('manage_task_api_key', {
      p_action: action,
      p_hash: null,
    });
    if (signOuts !== signOutsBefore) return refuse('sign_in_required');
    if (error || !data) return refuse('api_unavailable');

    const answer = data as KeyAnswer;
    const { createdAt, token } = answer;
    const isUsable = answer.enabled && !answer.error;
    if (isUsable && token) known = { userId, token, createdAt };
    else if (!isUsable || known?.createdAt !== createdAt) known = null;
    return {
      ...answer,
      ...(known && { token: known.token }),
      success: !answer.error,
      mcpUrl: CLOUD_MCP_URL,
      url: CLOUD_TASKS_API_URL,
    };
  }
}

const refuse = (error: string) => ({ success: false as const, error });

export type KeyAction = 'status' | 'rotate' | 'revoke' | 'reveal';

/** What the backend knows of the user's key. The key itself comes only when it is made or revealed. */
export type KeyAnswer = {
  enabled?: boolean;
  /** Whether there is synchronised data that a key could open. */
  cloudReady?: boolean;
  createdAt?: string;
  token?: string;
  error?: string;
};

export type CloudTaskApiState =
  | ({ success: boolean; mcpUrl: string; url: string } & KeyAnswer)
  | { success: false; error: string };

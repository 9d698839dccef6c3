export type KeyAction = 'status' | 'rotate' | 'revoke' | 'reveal';

/** What the backend says about the user's access key. `token` comes only when created or revealed. */
export type KeyAnswer = {
  enabled?: boolean;
  /** Whether the account has synchronised data, without which a key is useless. */
  cloudReady?: boolean;
  createdAt?: string;
  token?: string;
  error?: string;
};

export type CloudTaskApiState =
  | ({ success: boolean; mcpUrl: string; url: string } & KeyAnswer)
  | { success: false; error: string };

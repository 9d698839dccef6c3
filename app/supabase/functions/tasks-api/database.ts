import { refuse } from './refusal';

/** What the function needs to know of the project that runs it. */
export type Project = {
  url: string;
  /** Opens every account: the key of the request decides which one is meant. */
  serviceKey: string;
  /** Of pages in browsers that may call the tools. */
  allowedOrigins?: readonly string[];
  fetch?: typeof fetch;
};

type Said = { status?: number; error?: string; retryAfter?: number };

/** The data of one account, reached with the digest of its key. */
export function openDatabase({ url, serviceKey, fetch: ask = fetch }: Project, digest: string) {
  return {
    async read<Answer>(operation: string, input: object = {}) {
      const said = await call<Said & { answer: Answer; exportedAt: string }>(
        '/rest/v1/rpc/call_task_api',
        { p_digest: digest, p_operation: operation, p_input: input },
      );
      return said.error ? refuse(said.status ?? 503, said.error, said) : said;
    },

    /** Answers whether the change is stored: not when the data has changed since it was begun. */
    async finishWrite(version: string, change: object): Promise<boolean> {
      const { status, error, ...said } = await call<Said>('/rest/v1/rpc/finish_task_api_write', {
        p_digest: digest,
        p_version: version,
        p_change: change,
      });
      if (error === 'changed_meanwhile') return false;
      return error ? refuse(status ?? 503, error, said) : true;
    },

    async signImage(path: string, expiresIn: number): Promise<string> {
      const address = `/storage/v1/object/sign/user-uploads-metered/${path}`;
      const { signedURL } = await call<{ signedURL: string }>(address, { expiresIn });
      return `${url}/storage/v1${signedURL}`;
    },
  };

  async function call<Answer>(address: string, body: object): Promise<Answer> {
    const answer = await ask(`${url}${address}`, {
      method: 'POST',
      headers: {
        authorization: `Bearer ${serviceKey}`,
        apikey: serviceKey,
        'content-type': 'application/json',
      },
      body: JSON.stringify(body),
    });
    if (answer.ok) return answer.json();
    if (answer.status === 413) refuse(413, 'sync_data_too_large');
    // The rest of what it says may hold the user's own words, which are not for a log.
    const { code = '' } = await answer.json().catch(() => ({}));
    throw new Error(`The database answered ${answer.status} ${code}`);
  }
}

export type Database = ReturnType<typeof openDatabase>;

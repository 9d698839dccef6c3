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
export function openDatabase(project: Project, digest: string) {
  return {
    project,

    async read<Answer>(operation: string, input: object = {}) {
      return callProcedure<{ answer: Answer; exportedAt: string }>(project, 'call_task_api', {
        p_digest: digest,
        p_operation: operation,
        p_input: input,
      });
    },

    /** Answers whether the change is stored: not when the data has changed since it was begun. */
    async finishWrite(version: string, change: object): Promise<boolean> {
      const { isStored } = await callProcedure<{ isStored: boolean }>(
        project,
        'finish_task_api_write',
        { p_digest: digest, p_version: version, p_change: change },
      );
      return isStored;
    },
  };
}

export type Database = ReturnType<typeof openDatabase>;

export async function callProcedure<Answer>(
  project: Project,
  name: string,
  parameters: object,
): Promise<Answer> {
  const answer = await askProject(project, `/rest/v1/rpc/${name}`, {
    method: 'POST',
    body: JSON.stringify(parameters),
  });
  const said: Answer & Said = await answer.json();
  return said.error ? refuse(said.status ?? 503, said.error, said) : said;
}

export async function askProject(
  { url, serviceKey, fetch: ask = fetch }: Project,
  address: string,
  init: RequestInit = {},
): Promise<Response> {
  const answer = await ask(`${url}${address}`, {
    ...init,
    headers: {
      // Keys of newer projects are no tokens, and are refused in the place of one.
      ...(!serviceKey.startsWith('sb_') && { authorization: `Bearer ${serviceKey}` }),
      apikey: serviceKey,
      'content-type': 'application/json',
    },
  });
  if (answer.ok) return answer;
  if (answer.status === 413) refuse(413, 'sync_data_too_large');
  // The rest of what it says may hold the user's own words, which are not for a log.
  const { code = '' } = await answer.json().catch(() => ({}));
  throw new Error(`The project answered ${answer.status} ${code}`);
}

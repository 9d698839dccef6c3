import { refuse } from './refusal';

/** What the function needs to know of the project that runs it. */
export type Project = {
  url: string;
  /** Gives access to all accounts. The key in a request decides which of them is meant. */
  serviceKey: string;
  /** The origins of web pages that may call the tools. */
  allowedOrigins?: readonly string[];
  fetch?: typeof fetch;
};

type Said = { status?: number; error?: string; retryAfter?: number };

/** Gives access to the data of one account, which is found by the digest of its key. */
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

    /** Answers false if the data has changed since the change was begun. Nothing is stored then. */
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
      // Newer projects have keys that are no tokens, and would be refused in this header.
      ...(!serviceKey.startsWith('sb_') && { authorization: `Bearer ${serviceKey}` }),
      apikey: serviceKey,
      'content-type': 'application/json',
    },
  });
  if (answer.ok) return answer;
  if (answer.status === 413) refuse(413, 'sync_data_too_large');
  // The rest of the answer may quote the user's texts, which must not get into a log.
  const { code = '' } = await answer.json().catch(() => ({}));
  throw new Error(`The project answered ${answer.status} ${code}`);
}

/*
 * Finds a procedure in the catalog whose parameters fit the keys of a JSON object, then calls it
 * with named arguments and returns the result as JSON text. Errors are thrown, and the second
 * function turns them into a response with a fitting status.
 */
import type { Transaction } from '@electric-sql/pglite';

type Signature = { names: string[] | null; types: string[]; optional: number };
type Refusal = { code?: string; message: string; detail?: string; hint?: string };

/** Calls a database procedure by name, with JSON for its arguments, as the hosted backend does. */
export async function callProcedure(sql: Transaction, name: string, body: string) {
  // Overloaded procedures share a name, so this can give several rows.
  const { rows } = await sql.query<Signature>(
    `select proargnames as names, pronargdefaults as optional,
       array(select format_type(type, null) from unnest(proargtypes) as type) as types
     from pg_proc where pronamespace = 'public'::regnamespace and proname = $1`,
    [name],
  );
  const given = Object.keys(JSON.parse(body));
  // Every key must be a parameter, and only as many may be missing as have defaults. With three
  // parameters and one default, two keys pass and one does not.
  const signature = rows.find(
    ({ names, optional }) =>
      given.every((key) => names?.includes(key)) && given.length >= (names?.length ?? 0) - optional,
  );
  if (!signature) throw { code: 'PGRST202', message: `Could not find the function public.${name}` };

  const names = (signature.names ?? []).filter((key) => given.includes(key));
  // The names come from the catalog, as the match above admits no others. Parameters left out are
  // not mentioned, so their defaults apply.
  const call = `to_json(public.${name}(${names.map((key) => `${key} => given.${key}`).join()}))::text`;
  const types = names
    .map((key) => `${key} ${signature.types[signature.names?.indexOf(key) ?? 0]}`)
    .join();
  const answer = names.length
    ? await sql.query<{ answer: string }>(
        `select ${call} as answer from json_to_record($1::json) as given (${types})`,
        [body],
      )
    : await sql.query<{ answer: string }>(`select ${call} as answer`);
  // A procedure that returns null gives no text, so JSON's `null` takes its place.
  return answer.rows[0]?.answer ?? 'null';
}

/** Turns an error of the database into the answer that a client gets. */
export function describeRefusal(error: unknown, isSignedIn: boolean): Response {
  const { code = '', message, detail = null, hint = null } = error as Refusal;
  // With this code, the procedure itself sets the answer.
  if (code === 'PGRST') {
    const { status, headers } = JSON.parse(detail ?? '{}');
    return Response.json(
      { details: null, hint: null, ...JSON.parse(message) },
      { status, headers },
    );
  }
  // Lacking permission means 401 for a visitor, who could still sign in, and 403 for a user. Codes
  // not in the table give 400.
  const status = code === '42501' ? (isSignedIn ? 403 : 401) : (STATUS[code] ?? 400);
  return Response.json({ code, message, details: detail, hint }, { status });
}

const STATUS: Record<string, number> = { PGRST202: 404, '23503': 409, '23505': 409 };

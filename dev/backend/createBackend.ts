/*
 * Sets up an in-memory database from SQL files and returns a handler that takes a `Request` and
 * gives a `Response`, with no network between. Account and function requests branch off first.
 * Storage and procedure calls have their token checked, then run in a transaction under the
 * caller's claims and role, so the database's own rules decide. The functions get the handler as
 * their `fetch`, and their calls come back in as ordinary requests.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { PGlite, type Transaction } from '@electric-sql/pglite';
import { pgcrypto } from '@electric-sql/pglite/contrib/pgcrypto';
import { createHandler as createMediaDownload } from '../../app/supabase/functions/media-download/handler';
import { createHandler as createTaskApi } from '../../app/supabase/functions/tasks-api/handler';
import { createAccounts, type Mail } from './accounts';
import { callProcedure, describeRefusal } from './callProcedure';
import { createFiles } from './createFiles';
import { type Claims, createTokens, isExpired } from './tokens';

const HOSTED = new URL('./hosted.sql', import.meta.url);
const MIGRATIONS = new URL('../../app/supabase/migrations/', import.meta.url);

/**
 * Runs the backend on this machine: the real files of `app/supabase`, behind the addresses that its
 * client library calls. All data is lost when it ends.
 */
export async function createBackend({
  apiKey = 'stand-in',
  deliver = printMail,
  allowedOrigins = [] as string[],
} = {}) {
  const db = await PGlite.create({ extensions: { pgcrypto } });
  // Has to run before the migrations, which build on what it creates.
  await db.exec(readFileSync(HOSTED, 'utf8'));
  // Migrations depend on earlier ones, so their file names must sort in the order they are to run.
  for (const file of readdirSync(MIGRATIONS).sort()) {
    await db.exec(readFileSync(new URL(file, MIGRATIONS), 'utf8'));
  }
  const tokens = createTokens();
  const mails: Mail[] = [];
  const answerAccount = createAccounts(db, tokens, (mail) => {
    // Recorded first, so that the mail is in the list even if `deliver` throws.
    mails.push(mail);
    deliver(mail);
  });
  const answerFile = createFiles(tokens);
  // New for each backend. The task function gets it and can present it as `apikey` to act as the
  // service.
  const serviceKey = `sb_secret_${crypto.randomUUID()}`;

  return { db, mails, handler, close: () => db.close() };

  async function handler(request: Request): Promise<Response> {
    const [, base = '', service, path = ''] =
      request.url.match(/^(.*?)\/(auth|rest|storage|functions)\/v1\/([^?]*)/) ?? [];
    if (service === 'auth') return answerAccount(request, base, path);
    if (service === 'functions') return answerFunction(request, base, path);

    const token = request.headers.get('authorization')?.replace(/^Bearer /, '') ?? '';
    // Counts only without a bearer token; a token decides by its own claims.
    const isService = !token && request.headers.get('apikey') === serviceKey;
    // The client sends the API key as its token while nobody is signed in. That is not a signed
    // token, so it stands for a visitor whose claims never expire.
    const claims =
      token && token !== apiKey
        ? tokens.read(token)
        : { exp: Infinity, role: isService ? 'service_role' : 'anon' };
    if (!claims || isExpired(claims)) {
      const message = claims ? 'JWT expired' : 'JWT invalid';
      return Response.json({ code: 'PGRST303', message, statusCode: '403' }, { status: 401 });
    }

    try {
      // `await` is needed here for the `catch` to see a failure. A thrown error also undoes all
      // that the request changed.
      return await db.transaction(async (sql) => {
        await actAs(sql, claims);
        if (service === 'storage') return answerFile(sql, request, path);
        // Any path other than a procedure call gives an empty name, which ends as a function that
        // was not found.
        const name = path.match(/^rpc\/(\w+)$/)?.[1] ?? '';
        const answer = await callProcedure(sql, name, (await request.text()) || '{}');
        return new Response(answer, { headers: { 'content-type': 'application/json' } });
      });
    } catch (error) {
      return describeRefusal(error, claims.role === 'authenticated');
    }
  }

  function answerFunction(request: Request, base: string, path: string) {
    if (path.startsWith('tasks-api/')) {
      return createTaskApi({ url: base, serviceKey, allowedOrigins, fetch: askItself })(request);
    }
    if (path === 'media-download') {
      return createMediaDownload({ url: base, apiKey, fetch: askItself })(request);
    }
    return Response.json({ message: 'Requested function was not found' }, { status: 404 });
  }

  function askItself(...request: Parameters<typeof fetch>) {
    return handler(new Request(...request));
  }
}

const ROLES = ['authenticated', 'service_role'];

async function actAs(sql: Transaction, claims: Claims) {
  await sql.query("select set_config('request.jwt.claims', $1, true)", [JSON.stringify(claims)]);
  // A role cannot be a query parameter, so only names from the list reach the SQL text; everything
  // else becomes `anon`. `local` ends the role with the transaction, and the `true` above does so
  // for the claims.
  const role = ROLES.find((role) => role === claims.role) ?? 'anon';
  await sql.exec(`set local role ${role}`);
}

function printMail({ to, code, link }: Mail) {
  console.log(`Mail to ${to}: the code is ${code}, or open ${link}`);
}

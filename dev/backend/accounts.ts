/*
 * Answers account requests by looking up a route from the method and path. Users and sessions are
 * rows in the database, while mailed codes and refresh tokens live in two maps and are gone when
 * the process ends. A code goes out through `sendCode`, comes back through `redeemCode` and leads
 * to a session row, for which `sendSession` issues a pair of tokens. The access token names its
 * session, and the routes for the user look that row up again. Deleting the row thus ends both
 * tokens here, whatever the maps still hold.
 */
import { randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto';
import type { PGlite } from '@electric-sql/pglite';
import { type createTokens, isExpired } from './tokens';

export type Mail = { to: string; code: string; link: string };

type Tokens = ReturnType<typeof createTokens>;
type User = {
  id: string;
  email: string;
  encrypted_password: string | null;
  email_confirmed_at: Date | null;
  created_at: Date;
};
type Call = {
  request: Request;
  base: string;
  query: URLSearchParams;
  body: Record<string, string>;
};

/**
 * In seconds, as the token and the client count them; the two times below are in milliseconds to
 * compare with `Date.now()`.
 */
const TOKEN_SECONDS = 3600;
const CODE_MS = 3_600_000;
/** For this time a used token still works, as two windows may renew a session at the same time. */
const REUSE_MS = 10_000;

/** Plays the accounts of the hosted backend: passwords, codes by e-mail, sessions and their renewal. */
export function createAccounts(db: PGlite, tokens: Tokens, deliver: (mail: Mail) => void) {
  // Keyed by the lower-case address, so a new code replaces the one before, even one sent for
  // another purpose.
  const codes = new Map<string, { code: string; isRecovery: boolean; until: number }>();
  // Keyed by refresh token. Used tokens stay in here, which is how a late second use is told from
  // an unknown token.
  const renewals = new Map<string, { session: string; usedAt?: number }>();

  // A key is the method, a space and the path after `/auth/v1/`, without the query.
  const routes: Record<string, (call: Call) => Promise<Response>> = {
    'POST signup': async (call) => {
      const { email = '', password = '' } = call.body;
      // Comes before the lookup, so a short password gets the same answer whether or not the
      // address is known.
      if (password.length < 6) return fail(422, 'weak_password', 'The password is too short.');
      const known = await findUser(email);
      // Only the empty list shows that the account exists, since strangers must not find that out.
      if (known?.email_confirmed_at) {
        // The id is random, as the real one would give the account away. No mail is sent.
        return send({ ...describe({ ...known, id: crypto.randomUUID() }), identities: [] });
      }
      // The update changes nothing but makes `returning` yield the row on a repeated sign-up; `do
      // nothing` would return none.
      const { rows } = await db.query<User>(
        `insert into auth.users (email, encrypted_password) values ($1, $2)
         on conflict (email) do update set email = excluded.email returning *`,
        [email.toLowerCase(), hashPassword(password)],
      );
      sendCode(call);
      return send(describe(rows[0] as User));
    },
    'POST resend': async (call) => {
      const user = await findUser(call.body.email);
      // The answer below is the same whether a mail went out or not.
      if (user && !user.email_confirmed_at) sendCode(call);
      return send({});
    },
    'POST otp': async (call) => {
      if (!(await findUser(call.body.email))) {
        return fail(422, 'otp_disabled', 'Signups not allowed for otp');
      }
      sendCode(call);
      return send({});
    },
    'POST recover': async (call) => {
      if (await findUser(call.body.email)) sendCode(call, true);
      return send({});
    },
    'POST verify': async ({ body }) => {
      // Just `recovery` is told apart. `signup` and `email` both redeem an ordinary code.
      const user = await redeemCode(body.email, body.token, body.type === 'recovery');
      return user ? startSession(user) : fail(403, 'otp_expired', EXPIRED);
    },
    /** The link in an e-mail. */
    'GET verify': async ({ query }) => {
      const isRecovery = query.get('type') === 'recovery';
      const user = await redeemCode(query.get('email'), query.get('token'), isRecovery);
      // Reads the fields back out of the response, so that the link and the form start a session
      // in the same way.
      const session = user && (await (await startSession(user)).json());
      // `user` shrinks to its id, because an object would become `[object Object]` in the address.
      const said = session
        ? { ...session, user: user.id, type: query.get('type') }
        : { error: 'access_denied', error_code: 'otp_expired', error_description: EXPIRED };
      // Failure redirects too, so the page can show the error. What follows the `#` is not sent to
      // the server of that page.
      const location = `${query.get('redirect_to')}#${new URLSearchParams(said)}`;
      return new Response(null, { status: 303, headers: { location } });
    },
    'POST token': async ({ query, body }) => {
      // The client uses this one path both to renew a session and to sign in with a password.
      if (query.get('grant_type') === 'refresh_token')
        return renewSession(body.refresh_token ?? '');
      const user = await findUser(body.email);
      if (!user || !isPassword(body.password ?? '', user.encrypted_password)) {
        return fail(400, 'invalid_credentials', 'Invalid login credentials');
      }
      // Comes after the password check, so only someone who knows the password learns that the
      // address is unconfirmed.
      if (!user.email_confirmed_at) return fail(400, 'email_not_confirmed', 'Email not confirmed');
      return startSession(user);
    },
    'GET user': async ({ request }) => {
      const { user } = await readSession(request);
      return user ? send(describe(user)) : fail(403, 'session_not_found', 'The session has ended.');
    },
    'PUT user': async ({ request, body }) => {
      const { user } = await readSession(request);
      if (!user) return fail(403, 'session_not_found', 'The session has ended.');
      const password = body.password ?? '';
      if (password.length < 6) return fail(422, 'weak_password', 'The password is too short.');
      await db.query('update auth.users set encrypted_password = $2 where id = $1', [
        user.id,
        hashPassword(password),
      ]);
      // The row was read before the update, which does not matter, as `describe` leaves the
      // password out.
      return send(describe(user));
    },
    'POST logout': async ({ request, query }) => {
      const { user, session } = await readSession(request);
      const isOne = query.get('scope') === 'local';
      // Only one of two fixed column names enters the SQL text; the value is a parameter. `local`
      // ends this session, otherwise all sessions of the user end.
      await db.query(`delete from auth.sessions where ${isOne ? 'id' : 'user_id'} = $1`, [
        isOne ? session : user?.id,
      ]);
      return new Response(null, { status: 204 });
    },
  };

  return async (request: Request, base: string, path: string): Promise<Response> => {
    const route = routes[`${request.method} ${path}`];
    if (!route) return fail(404, 'not_found', 'There is nothing here.');
    // Read as text first, since `JSON.parse` throws on the empty body of a GET or a sign-out.
    const text = await request.text();
    const body = text ? JSON.parse(text) : {};
    return route({ request, base, query: new URL(request.url).searchParams, body });
  };

  // Takes any value: a missing address turns into the text `undefined`, which matches no e-mail
  // address. Lower case matches how the sign-up stores it.
  async function findUser(email: unknown): Promise<User | undefined> {
    const address = String(email).toLowerCase();
    const { rows } = await db.query<User>('select * from auth.users where email = $1', [address]);
    return rows[0];
  }

  function sendCode({ base, query, body }: Call, isRecovery = false) {
    const to = String(body.email).toLowerCase();
    // The upper bound is excluded, so 99999999 is the highest. Zeros fill up to eight digits: 42
    // becomes `00000042`.
    const code = String(randomInt(100_000_000)).padStart(8, '0');
    codes.set(to, { code, isRecovery, until: Date.now() + CODE_MS });
    const link = new URLSearchParams({
      email: to,
      token: code,
      type: isRecovery ? 'recovery' : 'signup',
      redirect_to: query.get('redirect_to') ?? '/',
    });
    // The link carries the same code as the mail and leads to `GET verify`, so using either one
    // spends both.
    deliver({ to, code, link: `${base}/auth/v1/verify?${link}` });
  }

  // Gives the user for a matching code, or `undefined`. A mismatch leaves the code in place for
  // another try, while a match removes it before the time is checked, so no code works twice.
  async function redeemCode(email: unknown, code: unknown, isRecovery: boolean) {
    const address = String(email).toLowerCase();
    const sent = codes.get(address);
    if (!sent || sent.code !== code || sent.isRecovery !== isRecovery) return undefined;
    codes.delete(address);
    if (sent.until < Date.now()) return undefined;
    // Having the code proves that the mail arrived, so this confirms the address too, also after a
    // recovery. `coalesce` keeps the time of the first confirmation.
    const { rows } = await db.query<User>(
      `update auth.users set email_confirmed_at = coalesce(email_confirmed_at, now())
       where email = $1 returning *`,
      [address],
    );
    return rows[0];
  }

  async function startSession(user: User): Promise<Response> {
    const { rows } = await db.query<{ id: string }>(
      'insert into auth.sessions (user_id) values ($1) returning id',
      [user.id],
    );
    return sendSession(user, rows[0]?.id ?? '');
  }

  // Issues new tokens for the same session. An ended session is reported as not found, even if its
  // token was also used before.
  async function renewSession(token: string): Promise<Response> {
    const renewal = renewals.get(token);
    const { rows } = await db.query<User>(
      `select users.* from auth.users join auth.sessions on user_id = users.id
       where sessions.id = $1`,
      [renewal?.session ?? null],
    );
    if (!renewal || !rows[0]) {
      return fail(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
    }
    // Set on the first use and not moved later. Used at 0 s, a token works again at 4 s but not at
    // 11 s, although the second use was just 7 s before.
    renewal.usedAt ??= Date.now();
    if (Date.now() - renewal.usedAt > REUSE_MS) {
      return fail(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
    }
    return sendSession(rows[0], renewal.session);
  }

  function sendSession(user: User, session: string): Response {
    // `session_id` is what `readSession` looks up later; `role` decides as whom the database runs
    // the request.
    const claims = {
      aud: 'authenticated',
      role: 'authenticated',
      sub: user.id,
      email: user.email,
      session_id: session,
    };
    const renewal = randomBytes(16).toString('hex');
    // Adds a token without removing earlier ones, so a session can have several that work.
    renewals.set(renewal, { session });
    return send({
      access_token: tokens.sign(claims, TOKEN_SECONDS),
      token_type: 'bearer',
      expires_in: TOKEN_SECONDS,
      expires_at: Math.floor(Date.now() / 1000) + TOKEN_SECONDS,
      refresh_token: renewal,
      user: describe(user),
    });
  }

  // Gives an empty object without a readable, unexpired token. After a sign-out the token itself
  // may still be in date, but `user` is then undefined, so callers must check it.
  async function readSession({ headers }: Request): Promise<{ user?: User; session?: string }> {
    const claims = tokens.read(headers.get('authorization')?.replace(/^Bearer /, '') ?? '');
    if (!claims || isExpired(claims)) return {};
    const session = String(claims.session_id);
    const { rows } = await db.query<User>(
      `select users.* from auth.users join auth.sessions on user_id = users.id
       where sessions.id = $1`,
      [session],
    );
    return { user: rows[0], session };
  }
}

const EXPIRED = 'Token has expired or is invalid';

/**
 * Picks the fields a client may see; `encrypted_password` must not be among them.
 */
const describe = ({ id, email, email_confirmed_at, created_at }: User) => ({
  id,
  aud: 'authenticated',
  role: 'authenticated',
  email,
  email_confirmed_at,
  created_at,
  app_metadata: { provider: 'email', providers: ['email'] },
  user_metadata: {},
});

/**
 * Stores the salt in front of the hash, as the check needs it again. A new password gets a new
 * salt, so equal passwords are stored differently.
 */
function hashPassword(password: string, salt = randomBytes(16).toString('hex')): string {
  return `${salt}:${scryptSync(password, salt, 32).toString('hex')}`;
}

function isPassword(password: string, stored: string | null): boolean {
  if (!stored) return false;
  // Hashing with the stored salt gives the same text for the same password. Both sides then have
  // 32 + 1 + 64 = 97 characters, and `timingSafeEqual` needs equal lengths, or it throws.
  const given = hashPassword(password, stored.split(':')[0]);
  return timingSafeEqual(Buffer.from(given), Buffer.from(stored));
}

const send = (value: unknown) => Response.json(value);

const fail = (status: number, code: string, msg: string) =>
  Response.json({ code: status, error_code: code, msg }, { status });

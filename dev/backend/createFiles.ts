/*
 * Keeps a row for each file in the database and its bytes in a map. Queries run in the caller's
 * transaction and role, so a file that the rules hide looks the same as one that does not exist.
 * The role is dropped in two places: to read a bucket's limits, and to serve an address that was
 * signed before.
 */
import type { Transaction } from '@electric-sql/pglite';
import { type createTokens, isExpired } from './tokens';

type Bucket = { file_size_limit: number | null; allowed_mime_types: string[] | null };
type Stored = { name: string; metadata: { mimetype: string } };

/** Plays the backend's file storage. The database decides who may do what, with a row for each file. */
export function createFiles(tokens: ReturnType<typeof createTokens>) {
  // Keyed by bucket and name, like `pictures/a/b.png`. The row decides whether a file exists, so
  // the two must change together.
  const contents = new Map<string, Uint8Array<ArrayBuffer>>();

  return async (sql: Transaction, request: Request, path: string): Promise<Response> => {
    // `object/sign/pictures/a/b.png` gives `sign`, `pictures` and `a/b.png`. Without `sign` or
    // `authenticated` the kind is empty.
    const [, kind = '', bucket = '', name = ''] =
      path.match(/^object\/(?:(authenticated|sign)\/)?([^/]+)\/?(.*)$/) ?? [];
    const find = async () => {
      const { rows } = await sql.query<Stored>(
        'select name, metadata from storage.objects where bucket_id = $1 and name = $2',
        [bucket, name],
      );
      return rows[0];
    };

    if (request.method === 'DELETE') {
      const { rows } = await sql.query<Stored>(
        'delete from storage.objects where bucket_id = $1 and name = any ($2) returning name, metadata',
        [bucket, (await request.json()).prefixes],
      );
      // Goes by the rows that were really deleted, so files the caller may not delete keep their
      // bytes.
      for (const file of rows) contents.delete(`${bucket}/${file.name}`);
      return Response.json(rows);
    }
    if (kind === 'sign' && request.method === 'POST') {
      // The caller must be able to see the file now, because the signed address will later work
      // without asking for rights.
      if (!(await find())) return fail(404, 'Object not found');
      const token = tokens.sign({ url: `${bucket}/${name}` }, (await request.json()).expiresIn);
      return Response.json({ signedURL: `/object/sign/${bucket}/${name}?token=${token}` });
    }
    if (request.method === 'GET') {
      if (kind === 'sign') {
        const claims = tokens.read(new URL(request.url).searchParams.get('token') ?? '');
        // The token holds the bucket and name, so it cannot open another file.
        const isRight = claims?.url === `${bucket}/${name}` && !isExpired(claims);
        if (!isRight) return fail(400, 'The address has expired');
        // The token replaces the caller's own rights, so the lookup below must not be limited by
        // them. The role comes back to normal when the transaction ends.
        await sql.exec('reset role');
      }
      const file = await find();
      if (!file) return fail(404, 'Object not found');
      const type = file.metadata.mimetype;
      return new Response(contents.get(`${bucket}/${name}`), { headers: { 'content-type': type } });
    }
    return store(sql, request, bucket, name);
  };

  async function store(sql: Transaction, request: Request, bucket: string, name: string) {
    const file = (await request.formData()).get('') as File;
    // The caller may not be allowed to read the bucket's settings. Going back to the savepoint
    // restores the caller's role, so the insert below is checked against that caller's rights.
    await sql.exec('savepoint as_caller; reset role');
    const { rows } = await sql.query<Bucket>('select * from storage.buckets where id = $1', [
      bucket,
    ]);
    await sql.exec('rollback to as_caller');
    const [rules] = rows;
    if (!rules) return fail(404, 'Bucket not found');
    // A bucket without a limit takes any size.
    if (file.size > (rules.file_size_limit ?? Number.POSITIVE_INFINITY)) {
      return fail(413, 'The object exceeded the maximum allowed size');
    }
    // Without a list the result is `undefined`, not `false`, and every type is accepted.
    if (rules.allowed_mime_types?.includes(file.type) === false) {
      return fail(415, `mime type ${file.type} is not supported`);
    }
    const id = crypto.randomUUID();
    await sql.query(
      `insert into storage.objects (id, bucket_id, name, owner_id, metadata)
       values ($1, $2, $3, auth.uid(), $4)`,
      [id, bucket, name, { size: file.size, mimetype: file.type }],
    );
    // Comes after the insert, which throws if the rules refuse the row; no bytes are then kept.
    contents.set(`${bucket}/${name}`, new Uint8Array(await file.arrayBuffer()));
    return Response.json({ Id: id, Key: `${bucket}/${name}` });
  }
}

/** The real service puts the status into the body, and nearly always answers with 400. */
const fail = (status: number, message: string) =>
  Response.json({ statusCode: String(status), error: message, message }, { status: 400 });

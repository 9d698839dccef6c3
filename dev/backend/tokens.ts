import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

export type Claims = { exp: number } & Record<string, unknown>;

/** Signs and reads the tokens of one server. Its secret is lost when the server ends. */
export function createTokens() {
  const secret = randomBytes(32);
  const signatureOf = (text: string) => createHmac('sha256', secret).update(text).digest();

  return {
    sign(claims: Record<string, unknown>, seconds: number): string {
      const issuedAt = Math.floor(Date.now() / 1000);
      const parts = [
        { alg: 'HS256', typ: 'JWT' },
        { ...claims, iat: issuedAt, exp: issuedAt + seconds },
      ];
      const text = parts.map((part) => toBase64(JSON.stringify(part))).join('.');
      return `${text}.${toBase64(signatureOf(text))}`;
    },

    /** Returns undefined for a forged token. Callers must check themselves whether it has expired. */
    read(token: string): Claims | undefined {
      const [head = '', claims = '', signature = ''] = token.split('.');
      const given = Buffer.from(signature, 'base64url');
      const right = signatureOf(`${head}.${claims}`);
      if (given.length !== right.length || !timingSafeEqual(given, right)) return undefined;
      return JSON.parse(Buffer.from(claims, 'base64url').toString());
    },
  };
}

export const isExpired = ({ exp }: Claims) => exp * 1000 <= Date.now();

const toBase64 = (data: string | Buffer) => Buffer.from(data).toString('base64url');

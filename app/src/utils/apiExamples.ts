/** Example requests to the cloud task API, in which the user must fill in the key. */

const KEY = 'Authorization: Bearer YOUR_API_KEY';

export const writeReadExample = (address: string) => `GET ${address}\n${KEY}`;

export const writeWriteExample = (method: string, address: string, body: object) =>
  [
    `${method} ${address}`,
    KEY,
    'Content-Type: application/json',
    'Idempotency-Key: REPLACE_WITH_A_UNIQUE_UUID',
    '',
    JSON.stringify(body, null, 2),
  ].join('\n');

/** The configuration with which an assistant connects to Tavrin. */
export const writeMcpConfiguration = (url: string) =>
  JSON.stringify(
    { mcpServers: { tavrin: { url, headers: { Authorization: 'Bearer YOUR_API_KEY' } } } },
    null,
    2,
  );

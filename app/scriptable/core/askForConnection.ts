import { ask, notice } from './ask';
import { run } from './run';

type ConnectionForm = {
  title: string;
  message?: string;
  defaultUrl: string;
  records: 'tasks' | 'board-items';
  /** The message for an address or a key that can't be right. */
  refusal: string;
};

/** Asks for the address and key of the cloud. Null if cancelled or wrong. */
export async function askForConnection({
  title,
  message,
  defaultUrl,
  records,
  refusal,
}: ConnectionForm) {
  const { url = defaultUrl, token } = run.settings ?? {};
  const answer = await ask({
    title,
    message,
    fields: [
      { placeholder: 'API URL', value: url },
      { placeholder: '访问密钥', value: token, isSecret: true },
    ],
    actions: ['保存'],
    cancel: '取消',
  });
  if (!answer) return null;
  const [typedUrl = '', typedToken = ''] = answer.texts;
  const connection = readConnection(typedUrl, typedToken, records);
  if (!connection) await notice(refusal);
  return connection;
}

function readConnection(url: string, token: string, records: ConnectionForm['records']) {
  const base = url.trim().replace(/\/+$/, '');
  const key = token.trim();
  const [, path] =
    /^https:\/\/[^/?#]+\/(?:api|functions\/v1\/tasks-api)\/v1\/([a-z-]+)$/.exec(base) ?? [];
  return path === records && /^tavrin_[0-9a-f]{64}$/.test(key) ? { url: base, token: key } : null;
}

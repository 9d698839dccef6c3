/*
 * Compares the running revision with the published one and, if that is higher, asks whether to
 * download it. A version that the user skips is remembered in the keychain, so only a different
 * one is offered after that. Any error on the way ends in false, and the script carries on.
 */
import type { Phone } from '../phone';
import { ask } from './ask';
import type { REVISIONS } from './revisions';
import { ORIGIN } from './run';

declare const Keychain: Phone['Keychain'];
declare const Request: Phone['Request'];
declare const Safari: Phone['Safari'];
declare const config: Phone['config'];

const WAIT_SECONDS = 3;

/** Offers a newer version of the script. Returns true if the user downloads it, and this run must end. */
export async function checkForClientUpdate(
  client: keyof typeof REVISIONS,
  revision: number,
  filename: string,
): Promise<boolean> {
  if (config.runsInWidget) return false;
  try {
    // The time makes each address different, so that no cached answer is used.
    const call = new Request(`${ORIGIN}/examples/updates.json?t=${Date.now()}`);
    call.timeoutInterval = WAIT_SECONDS;
    const latest = ((await call.loadJSON()) as Partial<typeof REVISIONS>)[client];
    if (!Number.isSafeInteger(latest) || Number(latest) <= revision) return false;

    const skipped = `tavrin.update.skip.${client}`;
    if (Keychain.contains(skipped) && Keychain.get(skipped) === String(latest)) return false;
    const answer = await ask({
      title: '有新版本可用',
      message: '当前版本仍可继续使用。下载后请重新导入脚本；访问密钥保存在本机钥匙串。',
      actions: ['下载更新', '跳过此版本'],
      cancel: '稍后再说',
    });
    if (answer?.place === 1) Keychain.set(skipped, String(latest));
    // After a cancel, `answer` is null: nothing is stored, and the next run asks again.
    if (answer?.place !== 0) return false;
    Safari.open(`${ORIGIN}/examples/${filename}`);
    return true;
  } catch {
    // Without a network, the present version goes on.
    return false;
  }
}

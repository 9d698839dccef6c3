import { ask, notice } from './ask';
import { isTooOld, type PendingOperation, pendingOperations, removePending } from './journal';

type Replay = {
  question: (operation: PendingOperation) => { title: string; message?: string };
  discard: string;
  /** The message for a change that is too old to be sent again without the risk of saving it twice. */
  tooOld: string;
  /** Returns false after a failure, which it has told the user. */
  send: (operation: PendingOperation) => Promise<boolean>;
};

/** Asks the user about each change whose outcome is unknown. Returns false if the run must end. */
export async function replay({ question, discard, tooOld, send }: Replay): Promise<boolean> {
  for (const operation of pendingOperations()) {
    const answer = await ask({
      ...question(operation),
      actions: ['重试', { destructive: discard }],
      cancel: '取消',
    });
    if (!answer) return false;
    if (answer.place === 1) {
      removePending(operation.id);
    } else if (isTooOld(operation)) {
      await notice(tooOld);
      return false;
    } else if (!(await send(operation))) {
      return false;
    }
  }
  return true;
}

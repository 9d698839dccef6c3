import { ask, notice } from './ask';
import { isTooOld, type PendingOperation, pendingOperations, removePending } from './journal';

type Replay = {
  question: (operation: PendingOperation) => { title: string; message?: string };
  discard: string;
  /** The cloud may have forgotten by now that it has done it already. */
  tooOld: string;
  /** Answers false after a failure, of which the user has heard. */
  send: (operation: PendingOperation) => Promise<boolean>;
};

/** Asks about each write whose outcome is open. False ends the run. */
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

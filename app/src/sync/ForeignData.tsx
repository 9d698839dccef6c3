import { SyncDecisionCard } from './SyncDecisionCard';
import { SyncToast } from './SyncToast';

/** Takes the place of all screens while this device holds the data of another account than this tab's. */
export function ForeignData({ isAnswered }: { isAnswered: boolean }) {
  return (
    <main className="grid min-h-dvh place-items-center bg-page p-4">
      <div className="w-full max-w-xl">
        <SyncDecisionCard isForeign isAnswered={isAnswered} />
      </div>
      <SyncToast />
    </main>
  );
}

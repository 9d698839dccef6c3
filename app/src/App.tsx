import { useEffect } from 'react';
import { useAsyncStickyState } from './hooks/useAsyncStickyState';
import { useStickyState } from './hooks/useStickyState';
import type { Task } from './records/task/task';
import { autoDetectLanguage } from './services/autoDetectLanguage';
import { lazyWithRetry } from './services/lazyWithRetry';
import { useSound } from './services/useSound';

const BrainDump = lazyWithRetry(() => import('./tasks/braindump/BrainDump'), 'brain-dump');

/** The dashboard: the product's name over a grid of modules. */
export function App() {
  const [tasks, setTasks] = useAsyncStickyState<readonly Task[]>([], 'nefo-tasks');
  const [archivedTasks] = useAsyncStickyState<readonly Task[]>([], 'nefo-archived-tasks');
  const [cancelledTasks] = useAsyncStickyState<readonly Task[]>([], 'nefo-cancelled-tasks');
  const [isMuted] = useStickyState(false, 'nefo-muted');
  const playSound = useSound(isMuted);

  useEffect(() => void autoDetectLanguage(), []);

  return (
    <main className="mx-auto max-w-4xl px-4 pt-6 pb-32 md:px-6 md:pt-20">
      <h1 className="font-extrabold text-brand">Tavrin</h1>
      <div data-dashboard-card="brainDump" className="mt-8 h-[552px]">
        <BrainDump {...{ tasks, setTasks, archivedTasks, cancelledTasks, playSound }} />
      </div>
    </main>
  );
}

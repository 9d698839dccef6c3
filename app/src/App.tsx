import { useEffect } from 'react';
import { useStickyState } from './hooks/useStickyState';
import { autoDetectLanguage } from './services/autoDetectLanguage';
import { lazyWithRetry } from './services/lazyWithRetry';
import { useSound } from './services/useSound';
import { SyncToast } from './sync/SyncToast';
import { useTaskList } from './tasks/useTaskList';

const BrainDump = lazyWithRetry(() => import('./tasks/braindump/BrainDump'), 'brain-dump');

/** The dashboard: the product's name over a grid of modules. */
export function App() {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  const [isMuted] = useStickyState(false, 'nefo-muted');
  const playSound = useSound(isMuted);

  useEffect(() => void autoDetectLanguage(), []);

  return (
    <main className="mx-auto max-w-4xl px-4 pt-6 pb-32 md:px-6 md:pt-20">
      <h1 className="font-extrabold text-brand">Tavrin</h1>
      <div data-dashboard-card="brainDump" className="mt-8 h-[552px]">
        <BrainDump
          {...{
            tasks,
            setTasks,
            archivedTasks,
            setArchivedTasks,
            cancelledTasks,
            setCancelledTasks,
          }}
          playSound={playSound}
        />
      </div>
      <SyncToast />
    </main>
  );
}

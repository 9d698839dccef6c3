/*
 * Maps the id of a module to the widget that draws it, inside a boundary that catches its errors.
 * Widgets report through one callback, bound here to the id, so that the parent learns which
 * module can now be shown. The boundary's fallback gets the same callback, so that a broken module
 * does not leave the parent waiting.
 */
import { memo, useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import type { EdgeModule } from '../bridge/edgeDock';
import { lazyModule } from '../dashboard/standalone/lazyModule';
import type { PlaySound } from '../services/useSound';
import type { CommandReceipt, FocusTimerCommand } from '../tools/timer/useTimerCommands';
import { EdgeModuleBoundary } from './EdgeModuleBoundary';

type EdgeModuleViewProps = {
  id: EdgeModule;
  isIsland: boolean;
  theme: 'light' | 'dark';
  playSound: PlaySound;
  command: FocusTimerCommand | null;
  onCommandApplied: (receipt: CommandReceipt) => void;
  onReady: (id: EdgeModule) => void;
};

export const EdgeModuleView = memo(function EdgeModuleView({
  id,
  isIsland,
  theme,
  playSound,
  command,
  onCommandApplied,
  onReady,
}: EdgeModuleViewProps) {
  const { t } = useTranslation();
  // Stays the same function while `id` and `onReady` do, since both the widget and the boundary
  // receive it.
  const finish = useCallback(() => onReady(id), [id, onReady]);
  const module = { playSound, onReady: finish };
  return (
    <EdgeModuleBoundary retryLabel={t('edgeDock.retry')} onReady={finish}>
      {id === 'brainDump' && <BrainDump {...module} />}
      {id === 'board' && <Board {...module} darkMode={theme} />}
      {id === 'notes' && (
        <Notes surface="panel" appearance={isIsland ? 'island' : undefined} onReady={finish} />
      )}
      {id === 'calendar' && <Calendar {...module} />}
      {id === 'focus' && (
        <Focus {...module} externalCommand={command} onExternalCommandApplied={onCommandApplied} />
      )}
    </EdgeModuleBoundary>
  );
});

/**
 * Defined below the component that uses them, which works because it reads them only while
 * rendering, after the whole file has run.
 */
const BrainDump = lazyModule(
  () => import('../dashboard/widget/BrainDumpWidget'),
  'edge-brain-dump',
);
const Board = lazyModule(() => import('../dashboard/widget/BoardWidget'), 'edge-board');
const Notes = lazyModule(() => import('../tools/notes/DesktopNotes'), 'edge-desktop-notes');
const Calendar = lazyModule(() => import('../dashboard/widget/CalendarWidget'), 'edge-calendar');
const Focus = lazyModule(() => import('../dashboard/widget/FocusWidget'), 'edge-focus');

/** Loads all modules in advance, so that each one opens at once even the first time. */
export async function preloadEdgeModules() {
  // The imports run one after another. If one rejects, those after it are not loaded in advance.
  for (const module of [BrainDump, Focus, Calendar, Notes, Board]) await module.preload();
}

/*
 * Keeps the modules asked for so far mounted and decides which one is visible. An id moves through
 * three states: `visited` mounts it, `ready` records that it has reported, and `current` shows it.
 * Until the active module is ready, the last one keeps its phase but is inert, and a loading
 * screen is added. A timer command mounts the focus module in the background without making it
 * current.
 */
import { memo, useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EdgeModule } from '../bridge/edgeDock';
import type { PlaySound } from '../services/useSound';
import { EdgeModuleView, preloadEdgeModules } from './EdgeModuleView';
import { LoadingScreen } from './LoadingScreen';
import { useChosenModule } from './useChosenModule';
import { useDockTimerCommand } from './useDockTimerCommand';

type EdgePanelContentProps = {
  active: EdgeModule | null;
  isIsland: boolean;
  theme: 'light' | 'dark';
  playSound: PlaySound;
};

const PRELOAD_DELAY_MS = 300;

/**
 * Shows the active module, once it is ready, in place of the last one. Hidden modules stay on the
 * page to be there at once. Memoised, since the moving island renders its parent in every frame.
 */
export const EdgePanelContent = memo(function EdgePanelContent({
  active,
  isIsland,
  theme,
  playSound,
}: EdgePanelContentProps) {
  const { t } = useTranslation();
  const { command, acknowledge } = useDockTimerCommand();
  const [visited, setVisited] = useState<readonly EdgeModule[]>([]);
  const [ready, setReady] = useState<readonly EdgeModule[]>([]);
  const [current, setCurrent] = useState<EdgeModule | null>(null);

  // A command for the timer needs its module, even if the user has never opened it.
  const wanted: (EdgeModule | null)[] = [active, command && 'focus'];
  // One id is added per pass, and setting state while rendering makes React render again at once.
  // With `calendar` active and a command waiting, the first pass adds `calendar` and the next one
  // `focus`. The check against `visited` ends the loop.
  const added = wanted.find((id) => id && !visited.includes(id));
  if (added) setVisited([...visited, added]);
  // With `active` null, `current` is left alone, so the last module keeps its place.
  if (active && active !== current && ready.includes(active)) setCurrent(active);
  const isSwitching = active !== null && active !== current;
  const content = useChosenModule(isSwitching ? null : current);

  useEffect(() => {
    // The cleanup stops this timer, so a panel that goes away within 300 ms preloads nothing.
    const timer = setTimeout(preloadEdgeModules, PRELOAD_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);

  const finish = useCallback((id: EdgeModule) => {
    // A repeated report returns the same array, so React sees no change.
    setReady((before) => (before.includes(id) ? before : [...before, id]));
  }, []);

  return (
    <div className="edge-module-frame">
      {visited.map((id) => (
        <div
          key={id}
          ref={id === current ? content : undefined}
          data-module={id}
          data-phase={id === current ? 'current' : 'hidden'}
          inert={id !== current || isSwitching}
          className="edge-module-content"
        >
          <EdgeModuleView
            id={id}
            isIsland={isIsland}
            theme={theme}
            playSound={playSound}
            command={id === 'focus' ? command : null}
            onCommandApplied={acknowledge}
            onReady={finish}
          />
          <div
            data-board-reference-host=""
            data-module-reference={id}
            data-reference-scope={active ?? ''}
            className="reference-preview-host edge-reference-preview-host"
          />
        </div>
      ))}
      {isSwitching && <LoadingScreen key={active} label={t('edgeDock.loading')} />}
    </div>
  );
});

import { useRef, useState } from 'react';
import { settlePage } from '../hooks/useModal';
import { useStableFunctions } from '../hooks/useStableFunctions';
import type { ModuleId } from '../records/layout/layoutItems';
import type { DashboardLayout } from './layout/useDashboardLayout';

type ShowModuleOptions = Pick<DashboardLayout, 'layout' | 'toggleModuleVisibility'> & {
  switchZen: (isZen: boolean) => void;
  maximizedId: ModuleId | null;
  toggleModuleMaximize: (id: ModuleId) => void;
};

/** Shows or focuses a module for a shortcut or a command, even if it is hidden or covered. */
export function useShowModule({
  layout,
  toggleModuleVisibility,
  switchZen,
  maximizedId,
  toggleModuleMaximize,
}: ShowModuleOptions) {
  const [pendingFocus, setPendingFocus] = useState<ModuleId | null>(null);
  const leaveBoardRef = useRef<() => void>(null);

  const revealModule = (id: ModuleId) => {
    const card = layout.find((card) => card.id === id);
    if (card && !card.visible) toggleModuleVisibility(id);
  };
  const showModule = (id: ModuleId) => {
    if (maximizedId && maximizedId !== id) toggleModuleMaximize(maximizedId);
    if (id !== 'pasteboard') leaveBoardRef.current?.();
    settlePage();
    switchZen(false);
    revealModule(id);
    // By the next frame, a card that was hidden is on the page.
    requestAnimationFrame(() => {
      document.querySelector(`[data-dashboard-card="${id}"]`)?.scrollIntoView({ block: 'nearest' });
    });
  };
  const functions = useStableFunctions({
    revealModule,
    showModule,
    /** Asks the module to take the focus. It then calls `clearPendingFocus`. */
    focusModule(id: ModuleId) {
      showModule(id);
      setPendingFocus(id);
    },
    clearPendingFocus: () => setPendingFocus(null),
  });
  return { pendingFocus, leaveBoardRef, ...functions };
}

export type ShowModule = ReturnType<typeof useShowModule>;

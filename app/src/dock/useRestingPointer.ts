import { useEffect } from 'react';
import { isEdgeModule } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { reportModuleHover } from './reportModuleHover';

/** The browser fires no event if the rail opens below a resting pointer, so this asks where it is. */
export function useRestingPointer(isRailOpen: boolean, side: string) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: at another edge, another button may be below the pointer.
  useEffect(() => {
    if (!isRailOpen) return;
    let isCurrent = true;
    void sendEdgeDockAction({ action: 'pointer' }).then((point) => {
      if (!isCurrent || !point || !('x' in point)) return;
      const element = document.elementFromPoint(point.x, point.y);
      const button = element?.closest<HTMLElement>('nav [data-module]');
      const module = button?.dataset.module;
      if (button && isEdgeModule(module)) {
        reportModuleHover({ currentTarget: button }, module, true);
      }
    });
    return () => {
      isCurrent = false;
    };
  }, [isRailOpen, side]);
}

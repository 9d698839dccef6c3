import { useEffect } from 'react';
import { isEdgeModule } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { reportModuleHover } from './reportModuleHover';

/** A pointer that rests while the rail opens below it enters no button: the shell says where it is. */
export function useRestingPointer(isRailOpen: boolean, side: string) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: at another edge other buttons lie there.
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

import type { EdgeModule } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/**
 * Reports the hovered or focused button, and how far down the rail it is, as the panel points
 * there. A hover opens the module only if it lasts.
 */
export function reportModuleHover(
  { currentTarget: button }: { currentTarget: Element },
  module: EdgeModule,
  hover = false,
) {
  const { top, height } = button.getBoundingClientRect();
  const railTop = button.closest('nav')?.getBoundingClientRect().top ?? 0;
  const anchorY = top + height / 2 - railTop;
  void sendEdgeDockAction({ action: hover ? 'hover' : 'peek', module, anchorY });
}

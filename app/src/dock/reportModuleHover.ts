import type { EdgeModule } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/**
 * Says which button is meant, and how far down the rail it lies, where the panel is to point. A hover
 * opens the module only when it lasts.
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

import { isEdgeModule } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/** Says which button is meant, and how far down the rail it lies, where the panel is to point. */
export function reportModule(action: 'hover' | 'peek', button: HTMLElement) {
  const { module } = button.dataset;
  if (!isEdgeModule(module)) return;
  const { top, height } = button.getBoundingClientRect();
  const railTop = button.closest('nav')?.getBoundingClientRect().top ?? 0;
  void sendEdgeDockAction({ action, module, anchorY: top + height / 2 - railTop });
}

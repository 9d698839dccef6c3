import type { RefObject } from 'react';
import type { ModuleId } from '../../records/layout/layoutItems';
import { Overlay } from '../../ui/Overlay';
import { PreviewBackdrop } from '../../ui/PreviewBackdrop';
import type { RenderModule } from './DashboardGrid';

type MaximizedModuleProps = {
  maximizedId: ModuleId | null;
  windowRef: RefObject<HTMLDivElement | null>;
  renderModule: RenderModule;
};

/** The module that fills the window. This is a second instance, while the first stays in its card. */
export function MaximizedModule({ maximizedId, windowRef, renderModule }: MaximizedModuleProps) {
  return (
    <>
      <PreviewBackdrop active={maximizedId !== null} className="z-(--layer-maximized)" />
      {maximizedId && (
        // Unlike other overlays, this lets keys through, since the dashboard's shortcuts work here too.
        <Overlay onKeyDown={undefined}>
          <div ref={windowRef} className="fixed inset-0 z-(--layer-maximized)">
            <div data-card-expansion-content className="h-full">
              {renderModule(maximizedId, true)}
            </div>
          </div>
        </Overlay>
      )}
    </>
  );
}

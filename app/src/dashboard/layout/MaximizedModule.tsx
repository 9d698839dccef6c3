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

/** The module in the whole window: a second one, while its card waits in its place. */
export function MaximizedModule({ maximizedId, windowRef, renderModule }: MaximizedModuleProps) {
  return (
    <>
      <PreviewBackdrop active={maximizedId !== null} className="z-(--layer-maximized)" />
      {maximizedId && (
        // The dashboard's keys work in here as they do on its cards.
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

import type { ComponentProps } from 'react';
import type { EdgeModule } from '../bridge/edgeDock';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';
import { reportModuleHover } from './reportModuleHover';

type ModuleButtonProps = ComponentProps<'button'> & {
  module: EdgeModule;
  /** A press does something other than opening the module, so the arrow key opens it instead. */
  opensByArrow?: boolean;
  busy?: boolean;
};

/** A button of the rail. Resting the pointer on it or focusing it shows its module. */
export function ModuleButton({
  module,
  opensByArrow = false,
  busy = false,
  ...props
}: ModuleButtonProps) {
  return (
    <button
      type="button"
      data-module={module}
      className="edge-module-button"
      aria-disabled={busy || undefined}
      aria-busy={busy || undefined}
      aria-keyshortcuts={opensByArrow ? 'ArrowDown' : undefined}
      onPointerEnter={(event) => {
        if (event.pointerType !== 'touch') reportModuleHover(event, module, true);
      }}
      onPointerLeave={() => void sendEdgeDockAction({ action: 'hover-leave', module })}
      onFocus={(event) => !opensByArrow && reportModuleHover(event, module)}
      onKeyDown={(event) => {
        if (!opensByArrow || event.key !== 'ArrowDown') return;
        event.preventDefault();
        reportModuleHover(event, module);
      }}
      {...props}
    />
  );
}

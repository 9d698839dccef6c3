import { Maximize2Icon, Minimize2Icon } from 'lucide-react';
import type { ComponentType, ReactNode, Ref } from 'react';
import { isTextEntryTarget } from '../writing/isTextEntryTarget';

/** Lets the page around a module decide what a press on the title does, such as leaving zen mode. */
export type TitleControl = {
  onClick: () => void;
  expanded?: boolean;
  ref?: Ref<HTMLButtonElement>;
  label?: string;
  hint?: string;
};

type ModuleTitleToggleProps = {
  icon: ComponentType<{ className?: string }>;
  children: ReactNode;
  expanded?: boolean;
  onToggle?: () => void;
  control?: TitleControl | null;
  className?: string;
  iconClassName?: string;
};

/** The title of a module. A press makes the module fill the window, or shrinks it again. */
export function ModuleTitleToggle({
  icon: ModuleIcon,
  children,
  expanded = false,
  onToggle,
  control,
  className = '',
  iconClassName = 'text-sky',
}: ModuleTitleToggleProps) {
  const action = control?.onClick ?? onToggle;
  const ActionIcon = (control?.expanded ?? expanded) ? Minimize2Icon : Maximize2Icon;
  return (
    <button
      type="button"
      ref={control?.ref}
      disabled={!action}
      title={control?.hint}
      // Leaves the caret to `useModuleFullscreenToggle`, which puts it into the other view.
      onMouseDown={(event) => {
        if (isTextEntryTarget(document.activeElement)) event.preventDefault();
      }}
      onClick={(event) => {
        event.stopPropagation();
        // After a click by pointer, no focus ring stays behind. A click by keyboard keeps the focus.
        if (event.detail) event.currentTarget.blur();
        action?.();
      }}
      className={`${action ? 'module-title-toggle press' : ''} inline-flex max-w-full items-center gap-2 rounded-control pe-1 text-start font-semibold text-body coarse:min-h-11 ${className}`}
    >
      <span className="grid size-5 shrink-0 place-items-center *:col-start-1 *:row-start-1">
        <ModuleIcon className={`module-title-icon size-[18px] ${iconClassName}`} />
        {action && <ActionIcon className="module-title-action size-4 text-muted" />}
      </span>
      <span className="truncate">{children}</span>
      {control?.label && <span className="sr-only">{control.label}</span>}
    </button>
  );
}

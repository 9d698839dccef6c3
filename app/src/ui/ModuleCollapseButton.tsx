/*
 * Draws the button that collapses a module and hands its click to the caller, while presses on it
 * stay hidden from the elements around it.
 */
import { ChevronUpIcon } from 'lucide-react';
import type { MouseEvent } from 'react';
import { useTranslation } from 'react-i18next';

type ModuleCollapseButtonProps = { onCollapse: (event: MouseEvent) => void };

export function ModuleCollapseButton({ onCollapse }: ModuleCollapseButtonProps) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      aria-label={t('common.collapse')}
      // Keeps the focus in the row's editor, so that the caller can save its text first.
      onMouseDown={(event) => {
        event.preventDefault();
        event.stopPropagation();
      }}
      onClick={(event) => {
        // Otherwise a click handler on an element around the button would run for the same click.
        event.stopPropagation();
        onCollapse(event);
      }}
      className="touch-target press grid size-7 shrink-0 place-items-center rounded-full text-current/70 hover:bg-surface/60 hover:text-current"
    >
      <ChevronUpIcon className="size-4" />
    </button>
  );
}

/*
 * Draws one saved scheme as a list item: a large button that loads it, showing its name,
 * description and an icon for each visible module, with optional buttons for renaming and deleting
 * laid over its lower corner. Those are siblings of the large button, because HTML allows no
 * button inside another. The card keeps no state; the props decide its look, and presses go back
 * through the callbacks.
 */
import { CheckIcon, PencilIcon, Trash2Icon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import type { LayoutScheme } from '../../records/layout/layoutScheme';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { sortCards } from '../layout/cardOrder';
import { MODULE_ICONS } from '../modules/moduleIcons';
import { MODULE_TITLES } from '../modules/moduleTitles';

type SchemeCardProps = {
  scheme: LayoutScheme;
  /** Whether the dashboard looks like this scheme now. */
  isCurrent: boolean;
  /**
   * Whether this very scheme is being renamed. It then gets the accent edge and stays at full
   * opacity, while the other locked cards fade.
   */
  isRenamed: boolean;
  /**
   * Whether a scheme is being renamed. No card can be pressed then: the layout that a press loads would
   * be saved under the new name.
   */
  isLocked: boolean;
  /**
   * Not called while `isLocked` is set, since a disabled button receives no clicks.
   */
  onLoad: () => void;
  /** The buttons of the card. Without them it can only be loaded. */
  tools?: { onRename: () => void; onDelete: () => void };
};

export function SchemeCard({
  scheme,
  isCurrent,
  isRenamed,
  isLocked,
  onLoad,
  tools,
}: SchemeCardProps) {
  const { t } = useTranslation();
  // The icons follow the order of the cards on the dashboard, not the sequence in which the layout
  // stores them. Hidden modules get no icon.
  const shown = sortCards(scheme.layout).filter(({ visible }) => visible);
  const edge = isRenamed || isCurrent ? 'border-accent bg-accent-soft/50' : 'border-line';
  return (
    <li className={`hover-area relative rounded-note border ${edge}`}>
      <button
        type="button"
        aria-current={isCurrent}
        disabled={isLocked}
        onClick={onLoad}
        className={`press flex w-full flex-col gap-1 rounded-note p-3 text-start enabled:hover:bg-sunken ${isLocked && !isRenamed ? 'opacity-50' : ''}`}
      >
        <span className="flex w-full items-start gap-2">
          <span className="min-w-0 flex-1 font-medium text-body wrap-anywhere">{scheme.name}</span>
          {isCurrent && (
            <span className="grid size-5 shrink-0 place-items-center rounded-full bg-accent text-white">
              <CheckIcon className="size-3" strokeWidth={3} />
            </span>
          )}
        </span>
        {scheme.description && <span className="text-hint text-muted">{scheme.description}</span>}
        <span className={`flex flex-wrap gap-1 pt-1 ${tools ? 'pe-16 coarse:pe-22' : ''}`}>
          {shown.map(({ id, zenVisible }) => {
            // JSX takes a lower-case tag for an HTML element, so the looked-up component needs a
            // capitalised variable. Modules that zen mode shows get the accent colour, the others
            // a muted one.
            const Icon = MODULE_ICONS[id];
            return (
              <span
                key={id}
                title={t(MODULE_TITLES[id])}
                className={`grid size-6 place-items-center rounded-lg ${zenVisible ? 'bg-accent-soft text-accent-ink' : 'bg-sunken text-muted'}`}
              >
                <Icon className="size-3.5" />
              </span>
            );
          })}
        </span>
      </button>
      {tools && (
        <span className="quiet absolute end-2 bottom-2 flex">
          <ModuleHeaderButton
            title={t('common.rename')}
            active={isRenamed}
            onClick={tools.onRename}
          >
            <PencilIcon />
          </ModuleHeaderButton>
          <ModuleHeaderButton
            title={t('common.delete')}
            tone="danger"
            onClick={({ currentTarget }) => {
              // The pressed button goes with its card, so the focus moves to the dialog.
              currentTarget.closest<HTMLElement>('[role=dialog]')?.focus();
              // Must come after the focus move: once the card is off the page, `closest` no longer
              // reaches the dialog.
              tools.onDelete();
            }}
          >
            <Trash2Icon />
          </ModuleHeaderButton>
        </span>
      )}
    </li>
  );
}

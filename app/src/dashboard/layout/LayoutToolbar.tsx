/*
 * Offers undo, redo, reset, the saved layouts, saving and finishing as buttons, and the first two
 * and saving also as key combinations. Keys and buttons call the same functions, and the steps to
 * undo are held by `useDashboardLayout`, whose whole result arrives in the props. The toolbar
 * takes the focus when it mounts and gives it away when it unmounts, so it should be mounted only
 * while the layout is edited.
 */
import {
  LayersIcon,
  LayoutGridIcon,
  type LucideIcon,
  Redo2Icon,
  RefreshCwIcon,
  RotateCcwIcon,
  SaveIcon,
  Undo2Icon,
} from 'lucide-react';
import { type ComponentProps, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useModuleKeys } from '../../services/useModuleKeys';
import type { PlaySound } from '../../services/useSound';
import { Button } from '../../ui/Button';
import type { DashboardLayout } from './useDashboardLayout';

/**
 * The members of `DashboardLayout` are passed as single props and gathered again in `dashboard`.
 */
type LayoutToolbarProps = DashboardLayout & {
  playSound: PlaySound;
  isSchemeManagerOpen: boolean;
  setIsSchemeManagerOpen: (isOpen: boolean) => void;
  /** The name of the loaded layout if it was changed since. Otherwise null. */
  changedSchemeName: string | null;
  syncActiveScheme: () => void;
  /** Opens the dialog that asks for the name of the new layout. */
  onSaveScheme: () => void;
};

/** The toolbar for editing the layout, at the lower edge of the window. It also handles the keys. */
export default function LayoutToolbar({
  playSound,
  isSchemeManagerOpen,
  setIsSchemeManagerOpen,
  changedSchemeName,
  syncActiveScheme,
  onSaveScheme,
  ...dashboard
}: LayoutToolbarProps) {
  const { t } = useTranslation();
  const root = useRef<HTMLElement>(null);
  const { undoLayout, redoLayout } = dashboard;

  // The button that opened this toolbar is removed meanwhile. Afterwards it gets the focus back.
  useEffect(() => {
    // The section can take the focus because of its `tabIndex` of -1, which also keeps it out of
    // the Tab order. Without `preventScroll`, the browser could scroll the page.
    root.current?.focus({ preventScroll: true });
    return () => {
      // Looked up only at this point, as an element remembered from before would be the removed
      // one. If there is no such button, nothing happens.
      document.querySelector<HTMLElement>('[data-layouts-button]')?.focus({ preventScroll: true });
    };
  }, []);

  useModuleKeys(root, (event) => {
    // Either key counts, so the shortcuts work with Command as well as with Ctrl.
    if (!event.metaKey && !event.ctrlKey) return;
    // With Shift held, the key is reported as "Z", which would match no entry below.
    const key = event.key.toLowerCase();
    // Ctrl+Z gives `undoLayout`, Ctrl+Shift+Z and Ctrl+Y give `redoLayout`, and Ctrl+S gives
    // `onSaveScheme`. The keys need no check of `canUndo` or `canRedo`, since both functions
    // return early when there is no step.
    const act = { z: event.shiftKey ? redoLayout : undoLayout, y: redoLayout, s: onSaveScheme }[
      key
    ];
    // Other combinations, such as Ctrl+C, are left to the browser.
    if (!act) return;
    // Otherwise Ctrl+S would also open the browser's own dialog for saving the page.
    event.preventDefault();
    act();
  });

  return (
    <section
      ref={root}
      aria-label={t('layout.editCanvas')}
      tabIndex={-1}
      className="fixed inset-x-0 bottom-8 z-(--layer-navigation) mx-auto flex w-fit max-w-[95vw] items-center gap-1 rounded-full border border-line bg-raised p-2 shadow-popover"
    >
      {/* In a narrow window this part scrolls, while the button to finish stays visible. */}
      <div className="-m-1 flex items-center gap-1 overflow-x-auto p-1 [scrollbar-width:none] max-sm:gap-0 sm:max-md:mask-r-from-[calc(100%-32px)] sm:max-md:pe-6">
        <span className="flex items-center gap-2 whitespace-nowrap px-3 font-semibold text-note max-sm:hidden">
          <LayoutGridIcon className="size-4 text-accent-ink" />
          {t('layout.editCanvas')}
        </span>
        <Tool
          icon={Undo2Icon}
          title={t('layout.undo')}
          disabled={!dashboard.canUndo}
          onClick={undoLayout}
        />
        <Tool
          icon={Redo2Icon}
          title={t('layout.redo')}
          disabled={!dashboard.canRedo}
          onClick={redoLayout}
        />
        <Tool
          icon={RotateCcwIcon}
          title={t('layout.resetToDefault')}
          onClick={() => {
            // A reset that changes the layout can be undone, so it doesn't ask first. Unlike
            // `undoLayout` and `redoLayout`, it plays no sound itself, so the button does.
            dashboard.resetLayout();
            playSound('click');
          }}
        />
        <Tool
          icon={LayersIcon}
          aria-expanded={isSchemeManagerOpen}
          onClick={() => setIsSchemeManagerOpen(!isSchemeManagerOpen)}
        >
          <span className="max-sm:sr-only md:hidden">{t('layout.schemes')}</span>
          <span className="max-md:hidden">{t('layout.schemeManager')}</span>
        </Tool>
        {changedSchemeName !== null && (
          <Tool
            icon={RefreshCwIcon}
            title={t('layout.syncChange', { name: changedSchemeName })}
            onClick={syncActiveScheme}
            className="text-accent-ink motion-safe:animate-pulse"
          >
            <span className="max-sm:sr-only">{t('common.sync')}</span>
          </Tool>
        )}
        <Tool icon={SaveIcon} title={t('layout.quickSaveTitle')} onClick={onSaveScheme}>
          <span className="max-sm:sr-only">{t('layout.saveScheme')}</span>
        </Tool>
      </div>
      <Button
        onClick={() => {
          dashboard.setIsLayoutEditing(false);
          // This state belongs to the parent and would outlast the toolbar, so it has to be reset
          // explicitly.
          setIsSchemeManagerOpen(false);
        }}
      >
        {t('common.done')}
      </Button>
    </section>
  );
}

type ToolProps = ComponentProps<'button'> & { icon: LucideIcon };

/** A button without a text is named by its title. */
function Tool({ icon: Icon, title, children, className = 'text-muted', ...props }: ToolProps) {
  // The remaining props come last, so `disabled`, `onClick` and `aria-expanded` reach the button.
  // `className` is taken out beforehand, so it joins the basic classes and replaces just the
  // default colour.
  return (
    <button
      type="button"
      title={title}
      aria-label={children ? undefined : title}
      className={`press inline-flex h-11 min-w-11 shrink-0 items-center justify-center gap-2 whitespace-nowrap rounded-full px-3 font-medium text-note enabled:hover:bg-sunken enabled:hover:text-ink disabled:opacity-40 aria-expanded:bg-accent-soft! aria-expanded:text-accent-ink! ${className}`}
      {...props}
    >
      <Icon className="size-4 shrink-0" />
      {children}
    </button>
  );
}

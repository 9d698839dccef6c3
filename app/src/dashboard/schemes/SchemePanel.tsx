import { XIcon } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useId, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { Overlay } from '../../ui/Overlay';

export type SchemePanelProps = {
  title: ReactNode;
  /** The buttons before the close button. */
  tools: ReactNode;
  align?: keyof typeof PLACES;
  onClose: () => void;
  /**
   * In quick mode a press beside the panel closes it. Otherwise the dashboard can be used while it is
   * open.
   */
  isQuickMode: boolean;
  children: ReactNode;
};

/** A panel over the dashboard, above everything that floats at the lower edge of the window. */
export function SchemePanel({
  title,
  tools,
  align = 'right',
  onClose,
  isQuickMode,
  children,
}: SchemePanelProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const ref = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const panel = ref.current;
    const opener = document.activeElement as HTMLElement | null;
    panel?.focus({ preventScroll: true });
    return () => {
      if (panel?.contains(document.activeElement)) opener?.focus({ preventScroll: true });
    };
  }, []);

  const leave = useEffectEvent(({ target }: PointerEvent) => {
    const element = target as Element;
    // The button that opened the panel closes it itself.
    if (!ref.current?.contains(element) && !element.closest('[aria-expanded=true]')) onClose();
  });
  useEffect(() => {
    if (!isQuickMode) return;
    document.addEventListener('pointerdown', leave, true);
    return () => document.removeEventListener('pointerdown', leave, true);
  }, [isQuickMode]);

  return (
    <Overlay
      ref={ref}
      role="dialog"
      aria-labelledby={titleId}
      tabIndex={-1}
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || event.nativeEvent.isComposing) return;
        event.preventDefault();
        event.stopPropagation();
        onClose();
      }}
      className={`fixed bottom-28 z-(--layer-navigation) flex max-h-[min(36rem,calc(100dvh-8rem))] flex-col overflow-hidden rounded-card border border-line bg-raised text-ink shadow-popover outline-none transition-[opacity,translate] duration-(--motion-enter) max-md:inset-x-4 md:w-90 starting:translate-y-2 starting:opacity-0 ${PLACES[align]}`}
    >
      <header className="flex items-center gap-0.5 py-3 ps-5 pe-3">
        <h2 id={titleId} className="me-auto min-w-0 truncate font-semibold text-body">
          {title}
        </h2>
        {tools}
        <ModuleHeaderButton title={t('common.close')} onClick={onClose}>
          <XIcon />
        </ModuleHeaderButton>
      </header>
      {children}
    </Overlay>
  );
}

const PLACES = {
  left: 'md:left-6',
  center: 'md:left-1/2 md:-translate-x-1/2',
  /** Aligned with the right edge of the grid. */
  right: 'md:right-[max(1.5rem,calc(50vw-26.5rem))]',
};

import { ArrowLeftIcon, XIcon } from 'lucide-react';
import {
  useCallback,
  useInsertionEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useKeyDown } from '../../hooks/useKeyDown';
import { useModal } from '../../hooks/useModal';
import { useStickyState } from '../../hooks/useStickyState';
import { useSound } from '../../services/useSound';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { PreviewBackdrop } from '../../ui/PreviewBackdrop';
import { usePresenceTransition } from '../../ui/usePresenceTransition';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { keepTabInside } from '../keepTabInside';
import { PreviewScreen } from './PreviewScreen';
import type { PreviewScreens } from './ReferencePreviews';
import { isSamePreview, type Preview, SHOWN_LINKS, type usePreviewStack } from './usePreviewStack';

type PreviewPanelProps = ReturnType<typeof usePreviewStack> & { screens: PreviewScreens };

const DURATIONS = { enterDuration: 180, exitDuration: 120 };

/** The frame around the card or task that a link has opened. */
export default function PreviewPanel({
  isOpen,
  previews,
  place,
  scope,
  back,
  close,
  reopen,
  screens,
}: PreviewPanelProps) {
  const { t } = useTranslation();
  const [isMuted] = useStickyState(false, 'nefo-muted');
  const playSound = useSound(isMuted);

  // Previews move to another place as a whole. If React rendered them there anew, the players that were
  // opened in them would end.
  const [root] = useState(() => document.createElement('div'));
  useInsertionEffect(() => {
    place.append(root);
    return () => root.remove();
  }, [place, root]);

  const isOverPage = place === document.body;
  const isElsewhere = useScope(place) !== scope;
  const { renderedId, overlayRef: panelRef } = usePresenceTransition(
    isOpen ? 'preview' : null,
    () => null,
    { ...DURATIONS, scale: false, suspended: isElsewhere },
  );
  const isRendered = renderedId !== null;
  const isShown = isOpen && isRendered && !isElsewhere;
  useModal(
    isShown,
    panelRef,
    close,
    place.parentElement && !isOverPage ? place.parentElement : undefined,
  );

  // A player keeps its preview on the page, even when another preview lies above it.
  const [players, setPlayers] = useState<readonly { key: string; preview: Preview }[]>([]);
  const keep = useCallback((preview: Preview, key: string, isActive: boolean) => {
    setPlayers((players) => [
      ...players.filter((player) => player.key !== key),
      ...(isActive ? [{ key, preview }] : []),
    ]);
  }, []);

  const top = previews.at(-1);
  const mounted = new Map(
    [...players.map(({ preview }) => preview), ...(top && isRendered ? [top] : [])].map(
      (preview) => [`${preview.kind} ${preview.id}`, preview],
    ),
  );
  const [head, setHead] = useState<Element | null>(null);
  const closeButton = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    if (!isShown || !top) return;
    closeButton.current?.focus({ preventScroll: true });
    // After going back, the link that led away has the focus again as soon as it is rendered.
    const frame = requestAnimationFrame(() => {
      const link =
        panelRef.current?.querySelectorAll<HTMLElement>(SHOWN_LINKS)[top.followedLink ?? -1];
      if (document.activeElement === closeButton.current) link?.focus();
    });
    return () => cancelAnimationFrame(frame);
  }, [isShown, top, panelRef]);

  const press = (event: KeyboardEvent) => {
    const panel = panelRef.current;
    const target = event.target as Element;
    // In a widget, only the preview can be closed, so the key counts wherever the focus is.
    const isInside = !isOverPage || target === document.body || panel?.contains(target);
    const isMeantElsewhere = event.defaultPrevented || event.isComposing || !isInside;
    if (!panel || isMeantElsewhere || panel.closest('[inert]')) return;
    if (isOverPage) keepTabInside(event, panel);
    if (event.key !== 'Escape') return;
    // Prevented even if the key only ends the editing of a text. Otherwise the page below would react
    // to it.
    event.preventDefault();
    if (!isTextEntryTarget(target)) close();
  };
  // React's own listener was added here earlier, so the preview's content can handle the key first.
  useKeyDown(press, { target: document.body, isOn: isShown });

  const pressedInside = useRef(false);
  if (!top || !mounted.size) return null;
  return createPortal(
    // biome-ignore lint/a11y: Escape and a button close it, too.
    <div
      inert={!isShown}
      data-reference-source={scope ?? undefined}
      data-embedded={!isOverPage || undefined}
      onPointerDown={({ target, currentTarget }) => {
        pressedInside.current = target !== currentTarget;
      }}
      onClick={({ target, currentTarget }) => {
        // The user may select text and release the button outside of the panel, which must not close
        // it.
        if (target === currentTarget && !pressedInside.current) close();
      }}
      className={`board-reference-overlay inset-0 z-(--layer-preview) ${
        isOverPage ? 'fixed' : 'absolute'
      } ${isRendered && !isElsewhere ? 'pointer-events-auto' : 'pointer-events-none invisible'}`}
    >
      {isOverPage && <PreviewBackdrop active={isOpen} {...DURATIONS} />}
      <div
        ref={panelRef}
        role="dialog"
        aria-modal={isOverPage || undefined}
        aria-label={t(`pasteBoard.links.${top.kind}Preview`)}
        className={`absolute flex flex-col overflow-hidden bg-surface text-ink ${isOverPage ? OVER_PAGE : 'inset-0'}`}
      >
        {/* Not a `header` element, since screen readers would take it for the header of the whole page. */}
        <div className="relative z-(--layer-lifted) flex min-h-11 shrink-0 items-center gap-1 px-2 pt-2">
          {previews.length > 1 && (
            <ModuleHeaderButton
              title={t('pasteBoard.links.previousPreview')}
              onClick={back}
              className="h-9 min-w-9"
            >
              <ArrowLeftIcon />
            </ModuleHeaderButton>
          )}
          <div ref={setHead} />
          <ModuleHeaderButton
            ref={closeButton}
            aria-label={t('common.close')}
            onClick={close}
            data-way-back=""
            className="ms-auto h-9 min-w-9"
          >
            <XIcon />
          </ModuleHeaderButton>
        </div>
        {/* Modules have a margin at their upper edge, which the head of the panel already provides. */}
        <div className="relative isolate -mt-3 min-h-0 grow">
          {Array.from(mounted, ([name, preview]) => (
            <PreviewScreen
              key={name}
              isOnShow={isSamePreview(preview, top)}
              preview={preview}
              head={head}
              screens={screens}
              playSound={playSound}
              onKeep={keep}
              onReopen={reopen}
            />
          ))}
        </div>
      </div>
    </div>,
    root,
  );
}

const OVER_PAGE =
  'inset-y-3 end-3 w-[min(42rem,calc(100%-24px))] rounded-card border border-line shadow-popover max-[480px]:inset-2 max-[480px]:w-auto';

/** The name of the shown module, on pages that show one module at a time. */
function useScope(place: Element): string | null {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const observer = new MutationObserver(onChange);
      observer.observe(place, { attributeFilter: ['data-reference-scope'] });
      return () => observer.disconnect();
    },
    [place],
  );
  return useSyncExternalStore(subscribe, () => place.getAttribute('data-reference-scope'));
}

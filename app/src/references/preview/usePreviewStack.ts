import { useEffect, useState } from 'react';
import type { PreviewViewState } from '../previewContexts';

export type Preview = {
  kind: 'board' | 'task';
  id: string;
  viewState: PreviewViewState;
  /** The number of the link in this preview that opened the next one. */
  followedLink?: number;
};

export type PreviewStack = {
  isOpen: boolean;
  /** The last one is shown. They stay here after closing, since the panel still has to fade out. */
  previews: readonly Preview[];
  /** The element over which the previews lie: the whole page, or the module that `scope` names. */
  place: HTMLElement;
  scope: string | null;
};

/** The open previews. Each was opened by a link in the one before it. */
export function usePreviewStack() {
  const [stack, change] = useState<PreviewStack>(() => ({
    isOpen: false,
    previews: [],
    place: document.body,
    scope: null,
  }));

  useEffect(() => {
    const open = (event: WindowEventMap['board:preview']) => {
      event.preventDefault();
      const kind = event.type === 'task:preview' ? 'task' : 'board';
      const preview = { kind, id: event.detail.id, viewState: {} } as const;
      const links = [...document.querySelectorAll(SHOWN_LINKS)];
      const followedLink = links.indexOf(document.activeElement as Element);
      change((stack) => add(stack, preview, followedLink));
    };
    window.addEventListener('board:preview', open);
    window.addEventListener('task:preview', open);
    return () => {
      window.removeEventListener('board:preview', open);
      window.removeEventListener('task:preview', open);
    };
  }, []);

  const [actions] = useState(() => ({
    back: () =>
      change((stack) =>
        stack.previews.length > 1
          ? { ...stack, previews: stack.previews.slice(0, -1) }
          : { ...stack, isOpen: false },
      ),
    close: () => change((stack) => ({ ...stack, isOpen: false })),
    /** Shows a preview again. Meanwhile it may be closed, below another one, or in a hidden module. */
    reopen: (preview: Preview) =>
      change((stack) => {
        const shown = findPlace();
        const previews = stack.isOpen && stack.scope === shown.scope ? stack.previews : [];
        const at = previews.findIndex((one) => isSamePreview(one, preview));
        const below = at < 0 ? previews : previews.slice(0, at);
        return { ...shown, isOpen: true, previews: [...below, preview] };
      }),
  }));
  return { ...stack, ...actions };
}

/** Without the links of previews that lie below the shown one. */
export const SHOWN_LINKS = '[data-preview-on-show] a';

export const isSamePreview = (one: Preview, other: Preview) =>
  one.kind === other.kind && one.id === other.id;

function add(stack: PreviewStack, preview: Preview, followedLink: number): PreviewStack {
  const shown = findPlace();
  const below = stack.isOpen && stack.scope === shown.scope ? stack.previews : [];
  const top = below.at(-1);
  if (!top) return { ...shown, isOpen: true, previews: [preview] };
  if (isSamePreview(top, preview)) return stack;
  const previews = [...below.with(-1, { ...top, followedLink }), preview];
  return { ...shown, isOpen: true, previews };
}

/**
 * The element for previews. A page with several modules has one in each module, and each of these
 * elements names the shown module.
 */
function findPlace(): Pick<PreviewStack, 'place' | 'scope'> {
  const places = [...document.querySelectorAll<HTMLElement>('[data-board-reference-host]')];
  const isOnShow = ({ dataset }: HTMLElement) => dataset.moduleReference === dataset.referenceScope;
  const place = places.find(isOnShow) ?? places[0] ?? document.body;
  return { place, scope: place.getAttribute('data-reference-scope') };
}

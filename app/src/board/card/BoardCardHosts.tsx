import { RotateCwIcon } from 'lucide-react';
import {
  createContext,
  memo,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useLayoutEffect,
  useReducer,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import type { BoardItemId } from '../../records/card/boardItem';
import { Boundary } from '../../ui/Boundary';
import { Chip } from '../../ui/Chip';
import { type CardElement, type CardGroup, type CardHosts, createCardHosts } from './cardHosts';

type BoardCardHostProviderProps = {
  /** Whether a new card is the next one of a long list, which React may draw in small steps. */
  isGrowing?: RefObject<boolean>;
  children: ReactNode;
};

/** Has to stand around everything that shows cards of one board. */
export function BoardCardHostProvider({ isGrowing, children }: BoardCardHostProviderProps) {
  const parking = useRef<HTMLDivElement>(null);
  // Older browsers reload the frames in an element that is moved. There, each card is drawn
  // directly in its slot.
  const [hosts] = useState(() =>
    'moveBefore' in Element.prototype ? createCardHosts(() => parking.current, isGrowing) : null,
  );
  useEffect(() => () => hosts?.clear(), [hosts]);
  return (
    <CardHostsContext value={hosts}>
      <div
        ref={parking}
        aria-hidden="true"
        className="pointer-events-none fixed size-0 overflow-hidden [content-visibility:hidden]"
      />
      {children}
    </CardHostsContext>
  );
}

/**
 * Draws all cards, and stands once in each board. The cards get React's contexts from here, not
 * from the place where they are shown.
 */
export function BoardCardHosts() {
  const cards = useContext(CardHostsContext);
  const draw = useDrawing();
  useLayoutEffect(() => cards?.follow(draw), [cards, draw]);
  return cards?.groups.map((group) => <HostedCards key={group.name} group={group} />);
}

const HostedCards = memo(function HostedCards({ group }: { group: CardGroup }) {
  const draw = useDrawing();
  useLayoutEffect(() => {
    group.draw = draw;
    draw();
  }, [group, draw]);
  return Array.from(group.cards, ([id, { host, element }]) =>
    createPortal(<Guarded>{element}</Guarded>, host, id),
  );
});

const useDrawing = () => useReducer((count: number) => count + 1, 0)[1];

/**
 * The place where a card is shown. The element that holds the card is moved here or, in browsers
 * that can't do that, the card is drawn right here.
 */
export function BoardCardSlot({
  itemId,
  children,
}: {
  itemId: BoardItemId;
  children: CardElement;
}) {
  const hosts = useContext(CardHostsContext);
  const ref = useRef<HTMLDivElement>(null);
  hosts?.announce(itemId, children);

  // biome-ignore lint/correctness/useExhaustiveDependencies: newer children are passed on by the effect below.
  useLayoutEffect(() => {
    const slot = ref.current;
    if (!hosts || !slot) return;
    hosts.attach(itemId, slot, children);
    return () => hosts.detach(itemId, slot);
  }, [hosts, itemId]);
  useLayoutEffect(() => {
    if (ref.current) hosts?.update(itemId, ref.current, children);
  });

  return (
    // The browser skips the layout of cards that are out of sight.
    <div
      ref={ref}
      className="min-w-0 break-inside-avoid [contain-intrinsic-size:auto_160px] [content-visibility:auto]"
    >
      {!hosts && <Guarded>{children}</Guarded>}
    </div>
  );
}

/** Catches the error of a card that cannot be drawn, so that all others are still shown. */
const Guarded = memo(function Guarded({ children }: { children: ReactNode }) {
  return (
    <Boundary fallback={(_error, retry) => <BrokenCard onRetry={retry} />}>{children}</Boundary>
  );
});

function BrokenCard({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <div role="alert" className="rounded-inner border border-line bg-surface p-4 text-note">
      <p className="mb-2 text-muted">{t('pasteBoard.links.unavailable')}</p>
      <Chip onClick={onRetry}>
        <RotateCwIcon />
        {t('error.tryAgain')}
      </Chip>
    </div>
  );
}

const CardHostsContext = createContext<CardHosts | null>(null);

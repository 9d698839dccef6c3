import { RotateCwIcon } from 'lucide-react';
import {
  createContext,
  memo,
  type ReactNode,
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
import { type CardGroup, type CardHosts, createCardHosts } from './cardHosts';

/** Stands around everything that shows cards of one board. */
export function BoardCardHostProvider({ children }: { children: ReactNode }) {
  const parking = useRef<HTMLDivElement>(null);
  // Older browsers cannot move an element while frames in it go on: there, cards stay in place.
  const [hosts] = useState(() =>
    'moveBefore' in Element.prototype ? createCardHosts(() => parking.current) : null,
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

/** Draws the cards, once for each board. What they get from around them, they get from here. */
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

/** The place of a card. The card itself comes here, or stays drawn in place where it cannot move. */
export function BoardCardSlot({ itemId, children }: { itemId: BoardItemId; children: ReactNode }) {
  const hosts = useContext(CardHostsContext);
  const ref = useRef<HTMLDivElement>(null);
  hosts?.announce(itemId, children);

  // biome-ignore lint/correctness/useExhaustiveDependencies: newer children come by the effect below.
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
    // A card out of sight costs no layout when others change.
    <div
      ref={ref}
      className="min-w-0 break-inside-avoid [contain-intrinsic-size:auto_160px] [content-visibility:auto]"
    >
      {!hosts && <Guarded>{children}</Guarded>}
    </div>
  );
}

/** One card that cannot be drawn leaves all others as they are. */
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

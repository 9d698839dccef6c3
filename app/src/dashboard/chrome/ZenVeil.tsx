/*
 * Covers the window with a nearly opaque layer while zen mode is on and offers the button to leave
 * it. Where the device can hover, that button stays faded out until the pointer enters its top
 * corner or the keyboard focuses it. Turning zen mode on also brings a zen card into view if none
 * is there, and turning it off hands back the focus.
 */
import { LogOutIcon } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Layout } from '../../records/layout/layoutItems';
import { Button } from '../../ui/Button';
import { isMacDesktop } from './TitleBarStrip';
import './zen.css';

const CORNER = { width: 200, height: 150 };

type ZenVeilProps = { isZen: boolean; shownLayout: Layout; onExit: () => void };

/** Covers everything that zen mode hides. The button to leave appears when the pointer comes near. */
export default function ZenVeil({ isZen, shownLayout, onExit }: ZenVeilProps) {
  const { t } = useTranslation();
  const isNear = usePointerInCorner(isZen);

  // As an effect event it reads the newest layout without being a dependency, so a layout change
  // during zen mode does not scroll the page again.
  const showCards = useEffectEvent(() => {
    const cards = shownLayout
      .filter(({ zenVisible }) => zenVisible)
      .map(({ id }) => document.querySelector(`[data-dashboard-card="${id}"]`));
    // One card partly in the window is enough to leave the scroll position alone. Without zen
    // cards `cards[0]` is undefined and nothing scrolls.
    if (!cards.some(isInWindow)) cards[0]?.scrollIntoView({ block: 'center', behavior: 'instant' });
  });
  useEffect(() => {
    if (!isZen) return;
    showCards();
    const cameFrom = document.activeElement as HTMLElement | null;
    return () => {
      // The exit button is gone by now, so if it had the focus, the body has it. An element
      // focused in the meantime keeps it.
      if (document.activeElement === document.body) cameFrom?.focus({ preventScroll: true });
    };
  }, [isZen]);

  return (
    <>
      <div
        aria-hidden="true"
        className={`pointer-events-none fixed inset-0 bg-[#f8fafc]/95 transition-[opacity,visibility] duration-(--motion-enter) dark:bg-[#020617]/95 ${
          isZen ? '' : 'invisible opacity-0'
        }`}
      />
      {isZen && (
        <Button
          look="plain"
          onClick={onExit}
          className={`fixed top-4 z-(--layer-navigation) transition-[opacity,translate] [-webkit-app-region:no-drag] focus-visible:translate-y-0 focus-visible:opacity-100 ${
            isMacDesktop() ? 'right-4' : 'left-4'
          } ${isNear ? '' : '[@media(hover:hover)]:-translate-y-2 [@media(hover:hover)]:opacity-0'}`}
        >
          <LogOutIcon />
          {t('zen.exit')}
        </Button>
      )}
    </>
  );
}

function isInWindow(card: Element | null): boolean {
  const box = card?.getBoundingClientRect();
  return box !== undefined && box.bottom > 0 && box.top < window.innerHeight;
}

/** Measured by coordinates, since an element in the corner would block presses on the cards below. */
function usePointerInCorner(isActive: boolean): boolean {
  const [isNear, setNear] = useState(false);
  useEffect(() => {
    if (!isActive) return;
    const follow = ({ clientX, clientY }: PointerEvent) => {
      // Distance from the edge that holds the button. On a Mac desktop with a window 1280 wide,
      // clientX 1100 gives 180, which is below 200 and so near.
      const x = isMacDesktop() ? window.innerWidth - clientX : clientX;
      setNear(x < CORNER.width && clientY < CORNER.height);
    };
    window.addEventListener('pointermove', follow, { passive: true });
    return () => {
      window.removeEventListener('pointermove', follow);
      setNear(false);
    };
  }, [isActive]);
  return isNear;
}

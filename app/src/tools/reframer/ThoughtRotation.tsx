/*
 * Turns through the thoughts by a timer, and at a press. Each turn first fades the text out, then
 * changes the index and fades in again. All thoughts lie in one grid cell, with only the current
 * one visible. The timers stop while the page is hidden or when less motion is preferred, and
 * start afresh when the number of thoughts changes.
 */
import { ArrowRightIcon, SparklesIcon } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { usePageHidden } from '../../hooks/usePageHidden';
import type { ReframerThought } from '../../records/reframer/reframerThought';

const TURN_MS = 6000;
/**
 * Has to agree with `duration-300` below, or the text would change before it has faded out.
 */
const FADE_MS = 300;

/** Shows one thought after another. All take the height of the tallest, so nothing below moves. */
export function ThoughtRotation({ thoughts }: { thoughts: readonly ReframerThought[] }) {
  const { t } = useTranslation();
  const { length } = thoughts;
  const [index, setIndex] = useState(0);
  const [isVisible, setVisible] = useState(true);
  // The list may have become shorter since the last turn: index 5 of 3 thoughts shows the first
  // one.
  const current = index < length ? index : 0;

  const isHidden = usePageHidden();
  useEffect(() => {
    // With reduced motion nothing turns by itself, but a press still does.
    if (isHidden || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
    let fading = 0;
    const turning = setInterval(() => {
      setVisible(false);
      fading = window.setTimeout(() => {
        // Wraps round at the end: with 3 thoughts, index 2 is followed by 0.
        setIndex((before) => (before + 1) % length);
        setVisible(true);
      }, FADE_MS);
    }, TURN_MS);
    return () => {
      clearInterval(turning);
      clearTimeout(fading);
      // The effect may end in the middle of a fade. Its timeout is then cleared, and without this
      // line the text would stay transparent.
      setVisible(true);
    };
  }, [length, isHidden]);

  return (
    <button
      type="button"
      title={t('reframer.nextHint')}
      onClick={() => setIndex((current + 1) % length)}
      className="flex min-h-8 items-start gap-2 rounded-control py-1 text-start text-body coarse:min-h-11"
    >
      <SparklesIcon aria-hidden className="mt-0.5 size-4 shrink-0 text-clay" />
      <span
        className={`grid transition-opacity duration-300 motion-reduce:transition-none ${isVisible ? '' : 'opacity-0'}`}
      >
        {thoughts.map(({ neg, pos }, at) => (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: copies of one preset share their id.
            key={at}
            className={`ph-no-capture [grid-area:1/1] ${at === current ? '' : 'invisible'}`}
          >
            <s className="text-muted decoration-faint decoration-wavy decoration-1">{neg}</s>
            <ArrowRightIcon
              aria-hidden
              className="mx-2 inline size-3.5 align-[-2px] text-faint max-sm:hidden"
            />{' '}
            <span className="rounded-md bg-clay-soft box-decoration-clone px-1.5 py-0.5">
              {pos}
            </span>
          </span>
        ))}
      </span>
    </button>
  );
}

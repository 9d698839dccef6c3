/*
 * Draws the mascot as an inline SVG, with a thread body injected as ready markup and a face that
 * React draws over it. The expression selects the face and a class on the picture, while
 * `animated` decides whether the body keeps its animation elements. Once mounted, an animated
 * picture is handed to `letSway`, which drives its motion from then on. The function that
 * `letSway` returns is the effect's cleanup, so the timer and listeners end on unmount or when
 * `animated` turns false.
 */
import { useEffect, useId, useMemo, useRef } from 'react';
import { letSway } from './letSway';
import './nubblet.css';
import { NUBBLET_BODY } from './nubbletPicture';

type NubbletAvatarProps = {
  /** `neutral`, `happy`, `sad`, `sleepy` or `tired`; anything else is drawn as `neutral`. */
  expression?: string;
  label?: string;
  animated?: boolean;
};

export function NubbletAvatar({ expression = '', label, animated = true }: NubbletAvatarProps) {
  // The colons that React may put into an id are dropped, because the id becomes part of the
  // `url(#...)` references to the gradients.
  const id = useId().replaceAll(':', '');
  const mood = isMood(expression) ? expression : 'neutral';
  const body = useMemo(() => {
    // Without its animation elements, each path keeps its `d` attribute, which is the thread's
    // pose at rest.
    const markup = animated ? NUBBLET_BODY : NUBBLET_BODY.replace(ANIMATIONS, '');
    // Ids count for the whole page, so two avatars would otherwise share gradients. Definitions
    // and references have the same prefix, so one replacement keeps them matched.
    return { __html: markup.replaceAll('thread-1-', `nubblet-${id}-`) };
  }, [id, animated]);

  const ref = useRef<SVGSVGElement>(null);
  useEffect(() => (animated && ref.current ? letSway(ref.current) : undefined), [animated]);

  return (
    <svg
      ref={ref}
      role="img"
      aria-label={label}
      viewBox="30 45 240 220"
      className={`nubblet-avatar nubblet-${mood} ${animated ? '' : 'nubblet-static'}`}
    >
      {/* biome-ignore lint/security/noDangerouslySetInnerHtml: the markup is this folder's own. */}
      <g dangerouslySetInnerHTML={body} />
      <g transform="translate(151 172) scale(1.7) translate(-151 -172)">
        <g className="nubblet-face">
          <path
            className="nubblet-eyes"
            d={NUBBLET_EYES[mood]}
            strokeWidth={mood === 'neutral' ? 7 : 4}
          />
          <path className="nubblet-mouth" d={NUBBLET_MOUTHS[mood]} strokeWidth={3.5} />
        </g>
      </g>
    </svg>
  );
}

/**
 * Relies on self-closing elements whose attribute values contain no `>`.
 */
const ANIMATIONS = /<animate\w*[^>]*\/>/g;

/**
 * The neutral eyes are strokes of length zero, which SVG shows as dots only with round or square
 * line caps.
 */
const NUBBLET_EYES = {
  neutral: 'M135 164h0 M166 164h0',
  happy: 'M133 164q5-8 10 0 M160 164q5-8 10 0',
  sad: 'M133 166q5-5 10-3 M160 163q5-2 10 3',
  sleepy: 'M133 164q5 5 10 0 M160 164q5 5 10 0',
  tired: 'M133 164h10 M160 164h10',
};

type Mood = keyof typeof NUBBLET_EYES;

const NUBBLET_MOUTHS: Record<Mood, string> = {
  neutral: 'M147 180q4 3 8 0',
  happy: 'M143 178q8 13 16 0',
  sad: 'M145 183q6-7 12 0',
  sleepy: 'M149 180a3 4 0 1 0 6 0a3 4 0 1 0-6 0',
  tired: 'M147 182h8',
};

/**
 * Checks own keys only, so an inherited name such as `toString` is not taken for a mood.
 */
function isMood(expression: string): expression is Mood {
  return Object.hasOwn(NUBBLET_EYES, expression);
}

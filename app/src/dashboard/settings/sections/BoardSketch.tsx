/*
 * Draws a small imitation of the board, where three tabs switch between fixed sample cards. The
 * pressed tab is the only state: TABS gives the buttons and their order, and the same key picks
 * the cards from CARDS. The grid has the shown tab as its React key, so a switch builds the cards
 * anew and their entry transition plays again.
 */
import { FileTextIcon, LinkIcon, PlayIcon, PlusIcon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

/** An example that explains the board's tabs, without any data of the user. */
export function BoardSketch() {
  const { t } = useTranslation();
  // The type comes from CARDS, so a tab in TABS without cards of its own does not compile.
  const [shown, show] = useState<keyof typeof CARDS>('video');
  return (
    <div className="mb-2 rounded-note bg-sunken p-3">
      <div className="flex items-center gap-0.5">
        {TABS.map(([tab, title]) => (
          <button
            key={tab}
            type="button"
            aria-pressed={tab === shown}
            onClick={() => show(tab)}
            className="press touch-target min-h-7 truncate rounded-full px-2 text-hint text-muted hover:text-ink aria-pressed:bg-solid aria-pressed:text-on-solid"
          >
            {t(title)}
          </button>
        ))}
        <PlusIcon className="mx-1 size-3.5 shrink-0 text-muted" />
      </div>
      <div key={shown} className="mt-3 grid grid-cols-2 items-start gap-2">
        {CARDS[shown].map(({ icon: Icon, caption, lines }) => (
          <div
            key={caption}
            className="rounded-control border border-line bg-surface p-2.5 text-hint transition duration-(--motion-enter) starting:translate-y-1 starting:opacity-0"
          >
            {Icon === PlayIcon ? (
              <div className="mb-2 grid h-12 place-items-center rounded-lg bg-(--tint) text-(--tone)">
                <Icon className="size-4 fill-current" />
              </div>
            ) : (
              <Icon className="mb-1.5 size-3.5 text-(--tone)" />
            )}
            <p className="truncate">{caption}</p>
            {lines.map((width) => (
              <div key={width} className={`mt-1.5 h-1 rounded-full bg-line ${width}`} />
            ))}
          </div>
        ))}
      </div>
    </div>
  );
}

/**
 * Pairs of a key in CARDS and the name of the title's translation. 'as const' keeps the keys as
 * literals, which show(tab) and CARDS[shown] need.
 */
const TABS = [
  ['video', 'helpModal.videoIdeas'],
  ['library', 'helpModal.topicLibrary'],
  ['blog', 'helpModal.personalBlog'],
] as const;

/**
 * Captions serve as React keys within a tab, and widths within a card, so neither may repeat
 * there. A PlayIcon is drawn as a large picture area, other icons as a small mark above the
 * caption. The widths are whole class names because Tailwind finds classes by reading the source
 * text.
 */
const CARDS = {
  video: [
    { icon: PlayIcon, caption: 'Video', lines: [] },
    { icon: FileTextIcon, caption: 'Topic Ideas', lines: ['w-full', 'w-4/5', 'w-3/5'] },
  ],
  library: [
    { icon: LinkIcon, caption: 'Reference Links', lines: ['w-full', 'w-3/5'] },
    { icon: LinkIcon, caption: 'https://example.com/ideas', lines: ['w-4/5', 'w-2/5'] },
  ],
  blog: [{ icon: FileTextIcon, caption: 'Draft: New Post', lines: ['w-full', 'w-4/5', 'w-3/5'] }],
};

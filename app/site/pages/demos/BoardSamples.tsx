/*
 * Renders tabs and the tiles of the sample shown first, and keeps a copy of the tiles of each
 * sample in a `<template>`, which the browser doesn't display. `SAMPLES` drives both loops, so the
 * `data-tab` value of a tab matches the end of a template's id, as in `video` and `tiles-video`.
 * No handler is attached here.
 */
import {
  BookOpenIcon,
  GlobeIcon,
  KeyboardIcon,
  type LucideIcon,
  MusicIcon,
  PlayIcon,
} from 'lucide-react';
import { Text } from '../../texts';

/**
 * Every field is optional, and a tile shows only what it has: `bars: 3` gives three empty `<i>`
 * elements, and no `bars` gives none.
 */
type Tile = { Icon?: LucideIcon; text?: string; bars?: number; isWide?: boolean };

/** The contents of three sample boards. */
const SAMPLES: Record<string, Tile[]> = {
  video: [{ Icon: PlayIcon, text: 'Video', isWide: true }, { bars: 2 }, { Icon: MusicIcon }],
  library: [
    { Icon: BookOpenIcon },
    { text: 'Topic Ideas', bars: 3 },
    { text: 'Reference Links Collection', isWide: true },
  ],
  blog: [
    { Icon: GlobeIcon, text: 'myblog.example', isWide: true },
    { text: 'Draft: New Post', bars: 3 },
    { Icon: KeyboardIcon },
  ],
};

/**
 * The name `video` stands in the pressed state, the active class and the first tiles. The three
 * must change together.
 */
export function BoardSamples({ k }: { k: string }) {
  return (
    <>
      <div className="tabs">
        {Object.keys(SAMPLES).map((name) => (
          <Text
            as="button"
            type="button"
            key={name}
            data-tab={name}
            aria-pressed={name === 'video'}
            className={name === 'video' ? 'is-active' : ''}
            k={`${k}.${name}`}
          />
        ))}
      </div>
      <div id="tab-content-container" className="tiles" aria-live="polite">
        <Tiles name="video" />
      </div>
      {Object.keys(SAMPLES).map((name) => (
        <template key={name} id={`tiles-${name}`}>
          <Tiles name={name} />
        </template>
      ))}
    </>
  );
}

/**
 * Gives undefined for a name that `SAMPLES` does not have.
 */
function Tiles({ name }: { name: string }) {
  return SAMPLES[name]?.map(({ Icon, text, bars = 0, isWide }, index) => (
    <div
      // biome-ignore lint/suspicious/noArrayIndexKey: the tiles never change.
      key={index}
      className={`tile ${isWide ? 'is-wide' : ''} ${Icon === PlayIcon ? 'is-video' : ''}`}
    >
      {Icon && <Icon />}
      {text && <p lang="en">{text}</p>}
      {Array.from({ length: bars }, (_, bar) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the bars never change.
        <i key={bar} />
      ))}
    </div>
  ));
}

import { PauseIcon, PlayIcon } from 'lucide-react';

/** Bars that move while something plays. On hover, an icon shows whether a press plays or pauses. */
export function BoardMediaGlyph({ playing }: { playing: boolean }) {
  const Icon = playing ? PauseIcon : PlayIcon;
  return (
    <span aria-hidden="true" className="edge-board-media" data-playing={playing}>
      <span className="edge-board-rhythm">
        <i />
        <i />
        <i />
        <i />
      </span>
      <span className="edge-board-control">
        <Icon size={20} strokeWidth={1.6} />
      </span>
    </span>
  );
}

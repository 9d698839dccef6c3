import { useEffect, useState } from 'react';
import type { Level, LevelKind } from './radar/levels';

const SHOWN_MS = 1200;

/** How the user slept and feels. The module asks anew each time it opens, so nothing is stored. */
export function useCheckIn() {
  const [levels, setLevels] = useState<Record<LevelKind, Level>>({ sleep: 2, mood: 1 });
  const [shown, show] = useState<{ kind: LevelKind } | null>(null);
  const [dragged, setDragged] = useState<LevelKind | null>(null);

  useEffect(() => {
    if (!shown || dragged) return;
    const timer = setTimeout(() => show(null), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [shown, dragged]);

  const setLevel = (kind: LevelKind, level: Level) => {
    setLevels({ ...levels, [kind]: level });
    show({ kind });
  };

  return {
    levels,
    /** The slider that was moved a moment ago. */
    shownKind: shown?.kind,
    dragged,
    setLevel,
    grab: (kind: LevelKind) => {
      setDragged(kind);
      show({ kind });
    },
    drag: (kind: LevelKind, level: Level) => {
      if (level === levels[kind]) return;
      navigator.vibrate?.(10);
      setLevel(kind, level);
    },
    release: () => setDragged(null),
  };
}

export type CheckIn = ReturnType<typeof useCheckIn>;

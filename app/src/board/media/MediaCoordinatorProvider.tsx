import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import { createToken } from './createToken';

export type MediaCoordinator = {
  /** The player that started last. Where that was in another window, it begins with `remote:`. */
  activeMediaId: string | null;
  /** Says that a player starts, so that all others stop. */
  playMedia: (mediaId: string) => void;
  allowConcurrentMedia: boolean;
  setAllowConcurrentMedia: (isAllowed: boolean) => void;
};

/** Lets one player sound at a time in all windows, unless the user wants it otherwise. */
export function MediaCoordinatorProvider({ children }: { children: ReactNode }) {
  const [owner] = useState(createToken);
  const [activeMediaId, setActiveMediaId] = useState<string | null>(null);
  const [allowConcurrentMedia, setAllowConcurrentMedia] = useConcurrentMedia();
  const channel = useRef<BroadcastChannel>(null);

  useEffect(() => {
    if (!('BroadcastChannel' in window)) return;
    const opened = new BroadcastChannel('tavrin-media-owner');
    channel.current = opened;
    opened.onmessage = ({ data }) => {
      if (data?.type !== 'play' || typeof data.owner !== 'string' || data.owner === owner) return;
      setActiveMediaId(`remote:${data.owner}`);
    };
    return () => {
      channel.current = null;
      opened.close();
    };
  }, [owner]);

  const playMedia = useCallback(
    (mediaId: string) => {
      setActiveMediaId(mediaId);
      channel.current?.postMessage({ type: 'play', owner });
    },
    [owner],
  );

  const coordinator = useMemo(
    () => ({ activeMediaId, playMedia, allowConcurrentMedia, setAllowConcurrentMedia }),
    [activeMediaId, playMedia, allowConcurrentMedia, setAllowConcurrentMedia],
  );
  return <MediaCoordinatorContext value={coordinator}>{children}</MediaCoordinatorContext>;
}

/** Nothing where no provider stands around: then each player is on its own. */
export function useMediaCoordinator(): MediaCoordinator | undefined {
  return useContext(MediaCoordinatorContext);
}

/** Whether several players may sound at the same time. */
export function useConcurrentMedia() {
  return useStickyState(false, 'nefo-allow-concurrent-media');
}

const MediaCoordinatorContext = createContext<MediaCoordinator | undefined>(undefined);

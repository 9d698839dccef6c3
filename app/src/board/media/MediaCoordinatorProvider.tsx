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
import { createRandomId } from './createRandomId';

export type MediaCoordinator = {
  /** The id of the player that started last. It begins with `remote:` if that was in another window. */
  activeMediaId: string | null;
  /** Announces that a player starts, so that all others stop. */
  playMedia: (mediaId: string) => void;
  allowConcurrentMedia: boolean;
  setAllowConcurrentMedia: (isAllowed: boolean) => void;
};

/** Lets only one player play at a time, in all windows together, unless the user allows several. */
export function MediaCoordinatorProvider({ children }: { children: ReactNode }) {
  const [owner] = useState(createRandomId);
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

/** Undefined without a provider. Players don't stop each other then. */
export function useMediaCoordinator(): MediaCoordinator | undefined {
  return useContext(MediaCoordinatorContext);
}

/** Whether several players may play at the same time. */
export function useConcurrentMedia() {
  return useStickyState(false, 'nefo-allow-concurrent-media');
}

const MediaCoordinatorContext = createContext<MediaCoordinator | undefined>(undefined);

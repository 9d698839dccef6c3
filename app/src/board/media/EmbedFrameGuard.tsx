/*
 * Wraps one frame and decides when it is mounted anew, taken out or left alone. Messages from the
 * frame drive the state: it waits until the frame is ready, is then idle or playing, and counts as
 * engaged once something was played. Only a reclaimable, idle frame that isn't engaged is replaced
 * by an empty box of its height when far away, and it comes back when near. The retry button works
 * even after playback and starts the state afresh.
 */
import { RotateCwIcon } from 'lucide-react';
import { cloneElement, type ReactElement, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useOnlineStatus } from '../../services/useOnlineStatus';
import { Chip } from '../../ui/Chip';
import { useChange } from './useChange';
import { useStreamMessages } from './useStreamMessages';
import { useUnloadAway } from './useUnloadAway';

type EmbedFrameGuardProps = {
  /** Exactly one `<iframe>`. */
  children: ReactElement<{ src?: string; style?: { height?: number | string; zoom?: number } }>;
  reclaimable?: boolean;
  /** A new value reloads the frame. */
  reloadToken?: number;
  showInlineRetry?: boolean;
};

/**
 * Reloads a frame when the connection is back, and removes it from memory while it is far out of sight.
 */
export function EmbedFrameGuard({
  children: frame,
  reclaimable = false,
  reloadToken = 0,
  showInlineRetry = true,
}: EmbedFrameGuardProps) {
  const { t } = useTranslation();
  const ref = useRef<HTMLDivElement>(null);
  const isOnline = useOnlineStatus();
  const [playback, setPlayback] = useState<'waiting' | 'idle' | 'playing'>('waiting');
  /**
   * Whether the user has played something in the frame. Then it is neither reloaded nor removed by
   * itself, since that would lose the position.
   */
  const [isEngaged, setEngaged] = useState(false);
  const [isReclaimed, setReclaimed] = useState(false);
  // The count is the frame's key, so a new number makes React mount a fresh iframe even though the
  // address is the same.
  const [loads, setLoads] = useState(0);
  // The engagement at the moment the connection was lost, which decides on its return whether the
  // frame is reloaded.
  const wasEngaged = useRef(false);

  const forget = () => {
    setPlayback('waiting');
    setEngaged(false);
  };
  const reload = () => {
    forget();
    setReclaimed(false);
    setLoads(loads + 1);
  };
  useChange(frame.props.src, forget);
  useChange(reloadToken, () => isOnline && reload());
  useChange(isOnline, () => {
    if (!isOnline) wasEngaged.current = isEngaged;
    else if (!wasEngaged.current) setLoads(loads + 1);
  });

  useStreamMessages(ref, ({ type, payload }) => {
    if (type === 'ready' && playback === 'waiting') setPlayback('idle');
    if (type === 'playback_started') {
      setEngaged(true);
      setPlayback('playing');
    }
    if (type !== 'playback_update' || typeof payload.isPaused !== 'boolean') return;
    // A paused update at position 0 without a playingURI leaves the frame removable; position 12
    // marks it as used even while paused.
    if (!payload.isPaused || Number(payload.position) > 0 || payload.playingURI) setEngaged(true);
    setPlayback(payload.isPaused ? 'idle' : 'playing');
  });

  const isIdle = reclaimable && !isReclaimed && !isEngaged && playback === 'idle';
  // A removed frame goes back to waiting, so the next one must report ready before it can be
  // removed too.
  const isNear = useUnloadAway(ref, isIdle, () => {
    setReclaimed(true);
    setPlayback('waiting');
  });
  useEffect(() => {
    if (isNear) setReclaimed(false);
  }, [isNear]);

  // The empty box allows for the zoom: a height of 200 at zoom 0.5 gives 100, so the page below
  // doesn't move. Heights given as text are taken unchanged.
  const { height, zoom = 1 } = frame.props.style ?? {};
  return (
    <div ref={ref}>
      {isReclaimed ? (
        <div
          aria-hidden="true"
          style={{ height: typeof height === 'number' ? height * zoom : height }}
        />
      ) : (
        cloneElement(frame, { key: loads })
      )}
      {(!isOnline || showInlineRetry) && (
        <div className="mt-1.5 flex flex-wrap items-center justify-end gap-2 text-hint text-muted">
          {!isOnline && (
            <span role="status" className="grow">
              {t('pasteBoard.item.embedOffline')}
            </span>
          )}
          {showInlineRetry && (
            <Chip
              disabled={!isOnline}
              onClick={(event) => {
                event.stopPropagation();
                reload();
              }}
            >
              <RotateCwIcon />
              {t('pasteBoard.item.reloadEmbed')}
            </Chip>
          )}
        </div>
      )}
    </div>
  );
}

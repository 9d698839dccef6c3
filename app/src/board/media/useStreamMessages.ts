/*
 * Passes window messages on to a callback if they come from the expected origin and from the frame
 * now inside the element.
 */
import { type RefObject, useEffect, useEffectEvent } from 'react';
import { SPOTIFY_ORIGIN } from '../../records/media/mediaHosts';
import { isRecord } from '../../utils/isRecord';

type StreamMessage = { type?: unknown; payload: Record<string, unknown> };

/** Receives the messages of the music streaming service's frame that lies in the element. */
export function useStreamMessages(
  ref: RefObject<Element | null>,
  onMessage: (message: StreamMessage) => void,
) {
  const hear = useEffectEvent(({ origin, source, data }: MessageEvent<unknown>) => {
    if (origin !== SPOTIFY_ORIGIN || !isRecord(data)) return;
    // The frame is looked up at each message, so one that loads later or is replaced needs no new
    // subscription.
    if (source !== ref.current?.querySelector('iframe')?.contentWindow) return;
    onMessage({ type: data.type, payload: isRecord(data.payload) ? data.payload : {} });
  });
  useEffect(() => {
    window.addEventListener('message', hear);
    return () => window.removeEventListener('message', hear);
  }, []);
}

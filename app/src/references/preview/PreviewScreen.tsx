/*
 * Wraps the content of one preview in the contexts through which it reaches the panel: reopening,
 * staying mounted, the panel's head and its own view state. `kind` picks the component, which gets
 * just the id and the sound function as props.
 */
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { PlaySound } from '../../services/useSound';
import {
  PreviewHeadContext,
  PreviewKeepAliveContext,
  PreviewReopenContext,
  PreviewViewStateContext,
} from '../previewContexts';
import type { PreviewScreens } from './ReferencePreviews';
import type { Preview } from './usePreviewStack';

type PreviewScreenProps = {
  preview: Preview;
  /**
   * Whether this preview is shown. The others stay mounted only because a player that was opened in
   * them goes on.
   */
  isOnShow: boolean;
  /**
   * Null until the panel's head has mounted. A preview that isn't on show passes null on, so that
   * its content doesn't get the head of the shown one.
   */
  head: Element | null;
  screens: PreviewScreens;
  playSound: PlaySound;
  onKeep: (preview: Preview, key: string, isActive: boolean) => void;
  onReopen: (preview: Preview) => void;
};

/** The content of a preview: a card or a task. */
export function PreviewScreen({
  preview,
  isOnShow,
  head,
  screens,
  playSound,
  onKeep,
  onReopen,
}: PreviewScreenProps) {
  const { keepAlive, reopen } = useStableFunctions({
    // Adds the preview, so the content names only its player's key. The panel replaces an earlier
    // entry with that key.
    keepAlive: (key: string, isActive: boolean) => onKeep(preview, key, isActive),
    reopen: () => onReopen(preview),
  });
  const Screen = screens[preview.kind];
  return (
    <div
      inert={!isOnShow}
      data-preview-on-show={isOnShow || undefined}
      className={isOnShow ? 'h-full' : 'invisible absolute inset-0'}
    >
      <PreviewReopenContext value={reopen}>
        <PreviewKeepAliveContext value={keepAlive}>
          <PreviewHeadContext value={isOnShow ? head : null}>
            <PreviewViewStateContext value={preview.viewState}>
              <Screen id={preview.id} playSound={playSound} />
            </PreviewViewStateContext>
          </PreviewHeadContext>
        </PreviewKeepAliveContext>
      </PreviewReopenContext>
    </div>
  );
}

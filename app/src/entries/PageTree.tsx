/*
 * Prepares a window for input, drafts and stored changes, and wraps its content in the shared
 * providers. The preparation runs once, when the module is imported, and therefore before PageTree
 * first renders. Work that can wait hangs on afterFirstScreen, so it does not hold up the first
 * view. Tooltips and previews arrive later still, through idle imports.
 */
import { type ReactNode, StrictMode } from 'react';
import { MediaCoordinatorProvider } from '../board/media/MediaCoordinatorProvider';
import { installInputModalityTracking } from '../hooks/installInputModalityTracking';
import { countChanges } from '../hooks/useIsLatestUndo';
import '../services/i18n';
import { afterFirstScreen } from '../services/afterFirstScreen';
import { importWhenOnline } from '../services/importWhenOnline';
import { useIdleImport } from '../services/useIdleImport';
import { reserveDraftRoom } from '../storage/draftRoom';
import { keepDrafts } from '../storage/drafts';
import { forgetFormerUser } from '../storage/formerUser';
import { keepChanges } from '../storage/keepChanges';
import { mendTexts } from '../storage/mendTexts';
import { undoBrokenReplacements } from '../storage/replaceTexts';
import { stampUserChanges } from '../storage/userChanges';
import { SyncProvider } from '../sync/SyncProvider';
import { installImeGuard } from '../utils/installImeGuard';
import { keepPresses } from '../writing/keepPresses';
import { keepUndoInFocus } from '../writing/keepUndoInFocus';
import { keepWriting } from '../writing/keepWriting';
import { leaveFieldWithPage } from '../writing/leaveFieldWithPage';
import { returnToField } from '../writing/returnToField';
import { takeDroppedTexts } from '../writing/takeDroppedTexts';

// These run before any component listens to keys.
installImeGuard();
installInputModalityTracking();
keepPresses();
keepUndoInFocus();
keepWriting();
returnToField();
leaveFieldWithPage();
takeDroppedTexts();
// The promise is handed over without being awaited, so the calls below run at once.
keepDrafts(afterFirstScreen());
forgetFormerUser();
undoBrokenReplacements();
keepChanges();
stampUserChanges();
countChanges();
void mendTexts(afterFirstScreen());
void afterFirstScreen().then(reserveDraftRoom);
// This code is fetched separately after the first screen, so the first download does not contain
// it.
void afterFirstScreen().then(async () => {
  const { endRefusedLines } = await importWhenOnline(() => import('../writing/endRefusedLines'));
  endRefusedLines();
});

type PageTreeProps = {
  children: ReactNode;
  /** For windows so small that only the system's own tooltips fit, which may extend beyond the window. */
  hasSystemTooltips?: boolean;
};

/** The providers and overlays that every window has around its content. */
export function PageTree({ children, hasSystemTooltips = false }: PageTreeProps) {
  // Hooks must run in every render, so hasSystemTooltips decides only whether the tooltip is
  // shown, not whether it is imported.
  const tooltip = useIdleImport(() => import('../ui/GlobalTooltip'));
  // Until then, links lead to the pages of cards and tasks.
  const previews = useIdleImport(() => import('./BoardReferencePreview'));
  // React keeps a place for an overlay that has not arrived yet, so its later appearance does not
  // mount the content anew. The previews stand inside both providers and can use them as the
  // content does.
  return (
    <StrictMode>
      {tooltip && !hasSystemTooltips && <tooltip.GlobalTooltip />}
      <SyncProvider>
        <MediaCoordinatorProvider>
          {previews && <previews.BoardReferencePreview />}
          {children}
        </MediaCoordinatorProvider>
      </SyncProvider>
    </StrictMode>
  );
}

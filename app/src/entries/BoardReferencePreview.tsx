import { ModuleBoundary } from '../dashboard/modules/ModuleBoundary';
import { type PreviewScreens, ReferencePreviews } from '../references/preview/ReferencePreviews';
import { afterFirstScreen } from '../services/afterFirstScreen';
import { lazyWithRetry } from '../services/lazyWithRetry';
import { Boundary } from '../ui/Boundary';

const PasteBoard = lazyWithRetry(() => import('../board/PasteBoard'), 'board-preview');
const Task = lazyWithRetry(() => import('../tasks/TaskReferencePreview'), 'task-preview');
for (const { preload } of [PasteBoard, Task]) afterFirstScreen().then(preload);

/** Shows the cards and tasks that links open, on any page. */
export function BoardReferencePreview() {
  return (
    // If the previews fail, links still lead to the pages of cards and tasks.
    <Boundary>
      <ReferencePreviews screens={SCREENS} />
    </Boundary>
  );
}

const SCREENS: PreviewScreens = {
  board: ({ id, playSound }) => (
    <ModuleBoundary id="pasteboard">
      <PasteBoard previewItemId={id} isWidgetMode allowFullscreen={false} playSound={playSound} />
    </ModuleBoundary>
  ),
  task: ({ id, playSound }) => (
    <ModuleBoundary id="brainDump">
      <Task taskId={id} playSound={playSound} />
    </ModuleBoundary>
  ),
};

import type { PreviewScreens } from '../references/preview/ReferencePreviews';
import { ReferencePreviews } from '../references/preview/ReferencePreviews';
import { afterFirstScreen } from '../services/afterFirstScreen';
import { lazyWithRetry } from '../services/lazyWithRetry';

const PasteBoard = lazyWithRetry(() => import('../board/PasteBoard'), 'board-preview');
const Task = lazyWithRetry(() => import('../tasks/TaskReferencePreview'), 'task-preview');
const PutAwayNote = lazyWithRetry(() => import('../tasks/PutAwayNote'), 'task-preview-note', null);
for (const { preload } of [PasteBoard, Task, PutAwayNote]) afterFirstScreen.then(preload);

/** Opens the cards and tasks that links lead to, on any page. */
export function BoardReferencePreview() {
  return <ReferencePreviews screens={SCREENS} />;
}

const SCREENS: PreviewScreens = {
  board: ({ id, playSound }) => (
    <PasteBoard previewItemId={id} isWidgetMode allowFullscreen={false} playSound={playSound} />
  ),
  task: ({ id, playSound }) => <Task taskId={id} playSound={playSound} />,
  TaskState: ({ id }) => <PutAwayNote taskId={id} />,
};

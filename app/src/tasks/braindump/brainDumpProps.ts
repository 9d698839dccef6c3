import type { KeyCombo } from '../../records/appShortcuts';
import type { TaskId } from '../../records/task/task';
import type { ModuleProps } from '../../ui/moduleProps';
import type { TaskLists } from '../taskLists';

export type BrainDumpProps = ModuleProps &
  TaskLists & {
    /** False until the lists have been read. Requests for the keyboard focus wait for that. */
    isLoaded?: boolean;
    addXP?: (points: number) => void;
    xpMultiplier?: number;
    copyFormat?: string;
    copyDatePrefix?: boolean;
    shortcuts?: { focusBrainDump?: KeyCombo; toggleSoloMode?: KeyCombo };
    autoFocusOnMaximize?: boolean;
    initialView?: string | null;
    /** Shows only this task. */
    previewTaskId?: TaskId | null;
    /** `inline` stands without a frame in the flow of the text around it. */
    previewLayout?: 'panel' | 'inline';
  };

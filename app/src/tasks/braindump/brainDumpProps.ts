import type { KeyCombo } from '../../records/appShortcuts';
import type { TaskId } from '../../records/task/task';
import type { ModuleProps } from '../../ui/moduleProps';
import type { TaskLists } from '../taskLists';

export type BrainDumpProps = ModuleProps &
  TaskLists & {
    /** The lists are read: only then does a request for the keyboard focus count. */
    isLoaded?: boolean;
    addXP?: (points: number) => void;
    xpMultiplier?: number;
    copyFormat?: string;
    copyDatePrefix?: boolean;
    shortcuts?: { focusBrainDump?: KeyCombo; toggleSoloMode?: KeyCombo };
    autoFocusOnMaximize?: boolean;
    initialView?: string | null;
    /** Shows this one task alone. */
    previewTaskId?: TaskId | null;
    /** `inline` flows with the text around it. */
    previewLayout?: 'panel' | 'inline';
  };

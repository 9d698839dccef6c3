import type { ReferenceTarget } from '../records/reference/referenceLinks';
import type { Task, TaskId } from '../records/task/task';
import type { EdgeDockState, EdgeModule } from './edgeDock';
import type { SettingsState } from './requests';
import type { SettingsTab } from './settingsTabs';

/** The messages that the desktop application sends to its pages by itself, by channel. */
export type Pushes = {
  'desktop:command': DesktopCommand;
  'settings:state': SettingsState;
  'settings:select-tab': { tab: SettingsTab };
  'edge-dock:state': EdgeDockState;
  'widget:command': WidgetCommand;
  'widget:fullscreen-changed': { id: string; fullScreen: boolean };
  'widget:fullscreen-transition': { id: string; transitioning: boolean; toFullScreen: boolean };
};

/** Commands for the dashboard in the main window. */
export type DesktopCommand = Command<
  | { type: 'focus-brain-dump' | 'focus-board' | 'focus-calendar' }
  | { type: 'add-task'; text: string; taskId?: TaskId; options?: Partial<Task> }
  | { type: 'complete-task'; taskId: TaskId }
  | { type: 'open-sos' | 'open-storage-map' | 'open-trash' }
  | { type: 'show-reference'; reference: ReferenceTarget }
  | TimerCommand
>;

/** Commands for the window of a widget. */
export type WidgetCommand = Command<
  | { type: 'focus-brain-dump-input' | 'focus-board-input' }
  | { type: 'focus-notes-input'; slot?: number }
  /** For the dock, where the user has chosen this module. */
  | { type: 'focus-module'; module: EdgeModule }
  | { type: 'language-changed'; language: string }
  | { type: 'surface-transition'; phase: 'show' | 'hide' }
  | TimerCommand
>;

type TimerCommand =
  /** After `expiresAt`, the user no longer expects the command to be carried out. */
  | { type: 'toggle-focus-timer'; expiresAt?: number }
  | { type: 'start-focus-timer'; seconds: number };

/** The id lets a timer that gets a command twice carry it out only once. */
type Command<Kind> = Kind & { commandId?: string };

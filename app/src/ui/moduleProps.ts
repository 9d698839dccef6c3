import type { ModuleId } from '../records/layout/layoutItems';
import type { PlaySound } from '../services/useSound';
import type { TitleControl } from './ModuleTitleToggle';

/**
 * The properties that the dashboard, a page or a widget window passes to a module. Each module
 * takes the ones that it uses, and adds its own.
 */
export type ModuleProps = {
  playSound: PlaySound;
  isZen?: boolean;
  isLayoutEditing?: boolean;
  /** Whether the module fills the window of the dashboard. */
  isMaximized?: boolean;
  toggleMaximize?: () => void;
  /** Each new truthy value asks the module to take the focus, which then calls `onFocusApplied`. */
  pendingFocus?: boolean | number;
  onFocusApplied?: () => void;
  /** Whether the module has a page or window of its own, and so draws no card. */
  isWidgetMode?: boolean;
  titleControl?: TitleControl | null;
};

declare module 'react' {
  /** Attributes by which other code finds a module or a part of it. */
  interface HTMLAttributes<T> {
    'data-dashboard-card'?: ModuleId;

    /** Elements on which a task can be dropped: a day, its hours, and the list beside the calendar. */
    'data-calendar-date'?: string;
    'data-timeline-date'?: string;
    'data-calendar-sidebar'?: Mark;
    /** Elements that scroll or turn pages by themselves while a task is dragged over them. */
    'data-calendar-gesture-surface'?: Mark;
    'data-braindump-list'?: Mark;
  }
}

type Mark = boolean | string;

import type { ModuleId } from '../records/layout/layoutItems';
import type { PlaySound } from '../services/useSound';
import type { TitleControl } from './ModuleTitleToggle';

/**
 * What a module gets from whatever shows it: the dashboard, a page of its own or a widget window.
 * Each takes what it has a use for, and its own data besides.
 */
export type ModuleProps = {
  playSound: PlaySound;
  isZen?: boolean;
  isLayoutEditing?: boolean;
  /** The module fills the dashboard's whole window. */
  isMaximized?: boolean;
  toggleMaximize?: () => void;
  /** Each new truthy value asks once for the keyboard focus, and the module says when it took it. */
  pendingFocus?: boolean | number;
  onFocusApplied?: () => void;
  /** The module has a page or a window to itself, and draws no card. */
  isWidgetMode?: boolean;
  titleControl?: TitleControl | null;
};

declare module 'react' {
  /** The marks by which code elsewhere finds a module or a part of it. */
  interface HTMLAttributes<T> {
    'data-dashboard-card'?: ModuleId;

    /** These take a dragged task: a day, its hours, the list beside the calendar. */
    'data-calendar-date'?: string;
    'data-timeline-date'?: string;
    'data-calendar-sidebar'?: Mark;
    /** These scroll or turn their pages by themselves while a task is dragged over them. */
    'data-calendar-gesture-surface'?: Mark;
    'data-braindump-list'?: Mark;
  }
}

type Mark = boolean | string;

import type { EdgeModule } from '../bridge/edgeDock';
import { MODULE_ICONS } from '../dashboard/modules/moduleIcons';

export const EDGE_MODULE_ITEMS = {
  brainDump: { labelKey: 'brainDump.title', Icon: MODULE_ICONS.brainDump },
  board: { labelKey: 'helpModal.board', Icon: MODULE_ICONS.pasteboard },
  notes: { labelKey: 'desktopNotes.title', Icon: MODULE_ICONS.notes },
  calendar: { labelKey: 'calendar.title', Icon: MODULE_ICONS.calendar },
  focus: { labelKey: 'focusPill.title', Icon: MODULE_ICONS.timer },
} as const satisfies Record<EdgeModule, object>;

/** The label of a module. Without an open module, the name of the dock. */
export const edgeModuleLabelKey = (module: EdgeModule | null) =>
  module ? EDGE_MODULE_ITEMS[module].labelKey : 'edgeDock.title';

/** Joins the parts of a label, without empty ones. */
export const joinParts = (...parts: (string | false | null | undefined)[]) =>
  parts.filter(Boolean).join(' · ');

import type { EdgeModule } from '../bridge/edgeDock';
import { MODULE_ICONS } from '../dashboard/modules/moduleIcons';

export const EDGE_MODULE_ITEMS = {
  brainDump: { labelKey: 'brainDump.title', Icon: MODULE_ICONS.brainDump },
  board: { labelKey: 'helpModal.board', Icon: MODULE_ICONS.pasteboard },
  notes: { labelKey: 'desktopNotes.title', Icon: MODULE_ICONS.notes },
  calendar: { labelKey: 'calendar.title', Icon: MODULE_ICONS.calendar },
  focus: { labelKey: 'focusPill.title', Icon: MODULE_ICONS.timer },
} as const satisfies Record<EdgeModule, object>;

/** The dock's own name stands in while no module is open. */
export const edgeModuleLabelKey = (module: EdgeModule | null) =>
  module ? EDGE_MODULE_ITEMS[module].labelKey : 'edgeDock.title';

/** A label of several parts. */
export const joinParts = (...parts: (string | false | null | undefined)[]) =>
  parts.filter(Boolean).join(' · ');

import { BrainIcon, StickyNoteIcon } from 'lucide-react';

/** What stands for a card or a task wherever both can be meant. */
export const REFERENCE_ICONS = { board: StickyNoteIcon, task: BrainIcon };

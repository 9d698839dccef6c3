import { BrainIcon, StickyNoteIcon } from 'lucide-react';

/** The icons of cards and tasks, for lists that hold both. */
export const REFERENCE_ICONS = { board: StickyNoteIcon, task: BrainIcon };

import { createContext } from 'react';

/** What is being rendered, so that a ticked box can tell in which line it stands. */
export const MarkdownSource = createContext({ text: '', linesBefore: 0 });

/** Counted from 1. */
export type TaskLine = { text: string; line: number; labelId: string };

export const TaskLineContext = createContext<TaskLine | null>(null);

import { createContext } from 'react';

/** The text that is being rendered, from which a ticked checkbox knows its line. */
export const MarkdownSource = createContext({ text: '', linesBefore: 0 });

/** `line` counts from 1. */
export type TaskLine = { text: string; line: number; labelId: string };

export const TaskLineContext = createContext<TaskLine | null>(null);

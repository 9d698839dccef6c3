import { createContext } from 'react';
import type { Task } from '../../records/task/task';

/** The step that a link leads to, marked among the others of its task. */
export const LinkedStepContext = createContext<Task | undefined>(undefined);

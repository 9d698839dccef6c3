import { createContext } from 'react';
import type { BoardItem } from '../records/card/boardItem';

/** The cards that links in texts may lead to. */
export const BoardItemsContext = createContext<readonly BoardItem[]>([]);

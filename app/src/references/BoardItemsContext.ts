import { createContext } from 'react';
import type { BoardItem } from '../records/card/boardItem';

/** The cards to which links in texts can lead. */
export const BoardItemsContext = createContext<readonly BoardItem[]>([]);

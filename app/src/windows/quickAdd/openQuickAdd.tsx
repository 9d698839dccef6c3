/*
 * Hands the quick-add component to `openWindow` as the window's content.
 */
import { openWindow } from '../openWindow';
import { QuickAdd } from './QuickAdd';

export const openQuickAdd = () => openWindow(<QuickAdd />);

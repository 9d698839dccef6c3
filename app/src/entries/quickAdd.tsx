/*
 * Hands the quick-add form to openWindow, which the settings share.
 */
import { openWindow } from '../windows/openWindow';
import { QuickAdd } from '../windows/quickAdd/QuickAdd';

openWindow(<QuickAdd />);

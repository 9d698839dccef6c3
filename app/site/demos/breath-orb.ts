/*
 * Reveals elements on scrolling, follows the contents and links four tabs.
 */
import { createTabs } from './createTabs';
import { followContents } from './followContents';
import { reveal } from './reveal';

reveal();
followContents('-50% 0px -50% 0px', { isSmooth: true });
createTabs(['box', '478', 'sigh', 'coherent']);

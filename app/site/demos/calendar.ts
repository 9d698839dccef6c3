/*
 * Marks the current section in the contents and scrolls smoothly.
 */
import { followContents } from './followContents';

followContents('-50% 0px -50% 0px', { isSmooth: true });

import { followContents } from './followContents';

followContents('-20% 0px -50% 0px');

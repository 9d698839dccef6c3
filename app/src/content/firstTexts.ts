import { EN_MESSAGES } from './en';
import { ZH_CN_MESSAGES } from './zhCN';

/** The texts that a page may show from the start. The build leaves out all others. */
export const FIRST_TEXTS = {
  en: { translation: EN_MESSAGES },
  'zh-CN': { translation: ZH_CN_MESSAGES },
};

import { EN_MESSAGES } from './en';
import { ZH_CN_MESSAGES } from './zhCN';

/** What a page may show from the start. A build leaves out all other texts. */
export const FIRST_TEXTS = {
  en: { translation: EN_MESSAGES },
  'zh-CN': { translation: ZH_CN_MESSAGES },
};

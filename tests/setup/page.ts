import { beforeAll, beforeEach } from 'vitest';
import { commands } from 'vitest/browser';
import { i18n } from '../../app/src/services/i18n';
import '../../app/src/ui/styles.css';
import { LANGUAGE } from '../moment';

declare module 'vitest/browser' {
  interface BrowserCommands {
    playOutside: () => Promise<void>;
  }
}

beforeAll(() => commands.playOutside());

beforeEach(async () => {
  localStorage.clear();
  sessionStorage.clear();
  await i18n.changeLanguage(LANGUAGE);
});

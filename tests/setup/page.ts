import { beforeEach } from 'vitest';
import { i18n } from '../../app/src/services/i18n';
import '../../app/src/ui/styles.css';
import { LANGUAGE } from '../moment';

beforeEach(async () => {
  localStorage.clear();
  sessionStorage.clear();
  await i18n.changeLanguage(LANGUAGE);
});

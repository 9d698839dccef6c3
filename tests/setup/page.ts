import { beforeEach } from 'vitest';
import '../../app/src/ui/styles.css';

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});

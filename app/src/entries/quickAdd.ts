import '../ui/windowStyles.css';
import { installImeGuard } from '../utils/installImeGuard';
import { hearFirstKeys } from '../windows/quickAdd/firstKeys';

// Must come first, as it has to handle keys before anybody else does.
installImeGuard();
hearFirstKeys();
requestAnimationFrame(() =>
  // After the first frame, which all other code would hold up.
  setTimeout(async () => (await import('../windows/quickAdd/openQuickAdd')).openQuickAdd()),
);

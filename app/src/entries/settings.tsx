/*
 * Hands the settings to openWindow, with the small windows' styles.
 */
import '../ui/windowStyles.css';
import { openWindow } from '../windows/openWindow';
import { Settings } from '../windows/settings/Settings';

openWindow(<Settings />);

import { createRoot } from 'react-dom/client';
import { installImeGuard } from '../../utils/installImeGuard';
import '../styles.css';
import { Catalogue } from './Catalogue';
import { freezeStates } from './freezeStates';

installImeGuard();

// Each half of the page sets its own theme.
document.documentElement.classList.remove('dark');
freezeStates();

const root = document.getElementById('root');
if (root) createRoot(root).render(<Catalogue />);

import { createRoot } from 'react-dom/client';
import { installImeGuard } from '../../utils/installImeGuard';
import '../styles.css';
import { Catalogue } from './Catalogue';
import { freezeStates } from './freezeStates';

installImeGuard();

// The two halves of the page set their own themes.
document.documentElement.classList.remove('dark');
freezeStates();

const root = document.getElementById('root');
if (root) createRoot(root).render(<Catalogue />);

import { createRoot } from 'react-dom/client';
import '../ui/styles.css';

const root = document.getElementById('root');
if (root) createRoot(root).render(<h1>Tavrin</h1>);

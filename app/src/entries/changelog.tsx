/*
 * Renders the changelog page with styles and translations, but without the providers and input
 * handling of PageTree.
 */
import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import '../services/i18n';
import { ChangelogPage } from '../content/changelog/ChangelogPage';

const place = document.getElementById('root');
if (place) {
  createRoot(place).render(
    <StrictMode>
      <ChangelogPage />
    </StrictMode>,
  );
}

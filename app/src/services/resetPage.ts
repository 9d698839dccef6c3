import { forgetTab } from '../storage/reloadMarks';

/** Restarts the page without the data of this tab. Everything in permanent storage is kept. */
export function resetPage() {
  forgetTab();
  // Only a web server has the application at `/`. Other pages keep their address with its query.
  const { protocol, pathname, search } = location;
  location.replace(protocol.startsWith('http') ? '/' : pathname + search);
}

import { forgetTab } from '../storage/reloadMarks';

/** Starts afresh, without what this tab remembers. Everything that is stored for good stays. */
export function resetPage() {
  forgetTab();
  // Only a web server has the application at its root. A widget's query names its module.
  const { protocol, pathname, search } = location;
  location.replace(protocol.startsWith('http') ? '/' : pathname + search);
}

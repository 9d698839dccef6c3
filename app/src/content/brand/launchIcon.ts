/** The application's icon, 48 × 48, in the code itself: whoever is offline sees it too. */
export { default as launchIconDataUrl } from '/icon48.png?url&inline';

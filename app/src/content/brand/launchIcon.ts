/** The application's icon, 48 × 48 pixels. It is part of the code, so that it is also shown offline. */
export { default as launchIconDataUrl } from '/icon48.png?url&inline';

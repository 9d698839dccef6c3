/** The address of the application's small icon. */
export { default as APP_ICON_URL } from '/icon_TAVRIN_small.png';

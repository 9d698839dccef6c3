/** The small picture of the application. */
export { default as APP_ICON_URL } from '/icon_TAVRIN_small.png';

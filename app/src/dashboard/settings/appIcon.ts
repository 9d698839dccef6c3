/** The small picture of the application, beside the page's other public files. */
export const APP_ICON_URL = `${import.meta.env.BASE_URL}icon_TAVRIN_small.png`;

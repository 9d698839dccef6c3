/** Devices that play at random read no texts, and each of their windows would load the dictionaries anew. */
export const i18n = { t: (name: string) => name };

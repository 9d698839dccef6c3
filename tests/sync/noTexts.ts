/** Stands in for the dictionaries, which each window would load anew, though no test reads their texts. */
export const i18n = { t: (name: string) => name };

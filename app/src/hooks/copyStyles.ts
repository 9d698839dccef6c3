let names: string[] | undefined;

/** Gives an element the look of another one, even in another place of the page. */
export function copyStyles(from: Element, to: ElementCSSInlineStyle) {
  const styles = getComputedStyle(from);
  // Variables are inherited anyway, and logical properties repeat others such as `left` and `height`.
  names ??= [...styles].filter((name) => !/^--|inline|block/.test(name));
  // Setting one text is several times faster than setting hundreds of single properties.
  to.style.cssText = names.map((name) => `${name}:${styles.getPropertyValue(name)}`).join(';');
}

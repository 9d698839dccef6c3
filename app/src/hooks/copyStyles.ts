let names: string[] | undefined;

/** Makes an element look like another one, wherever it stands. */
export function copyStyles(from: Element, to: ElementCSSInlineStyle) {
  const styles = getComputedStyle(from);
  // The theme's own names are inherited anyway, and the logical ones repeat left, right and height.
  names ??= [...styles].filter((name) => !/^--|inline|block/.test(name));
  // One text is read several times faster than hundreds of single values.
  to.style.cssText = names.map((name) => `${name}:${styles.getPropertyValue(name)}`).join(';');
}

/** Makes `data-show="hover"` look like a hovered element, so that one picture can show all states. */
export function freezeStates() {
  for (const style of document.querySelectorAll('style')) {
    style.textContent = style.textContent.replace(
      /(?<!\\):(hover|focus-visible|active)(?![\w-])/g,
      ':is(:$1, [data-show="$1"])',
    );
  }
}

// After an edit, Vite replaces the style sheet by one without these selectors.
import.meta.hot?.on('vite:afterUpdate', freezeStates);

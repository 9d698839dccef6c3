/** Lets `data-show="hover"` look hovered, so that a picture can show every state at once. */
export function freezeStates() {
  for (const style of document.querySelectorAll('style')) {
    style.textContent = style.textContent.replace(
      /(?<!\\):(hover|focus-visible|active)(?![\w-])/g,
      ':is(:$1, [data-show="$1"])',
    );
  }
}

// An edited style sheet arrives as it was written.
import.meta.hot?.on('vite:afterUpdate', freezeStates);

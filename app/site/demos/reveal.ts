const MARGIN = 150;

/** Shows each element with the class `reveal` once it is well inside the window. */
export function reveal() {
  const show = () => {
    for (const element of document.querySelectorAll('.reveal:not(.active)')) {
      if (element.getBoundingClientRect().top < innerHeight - MARGIN) {
        element.classList.add('active');
      }
    }
  };
  window.addEventListener('scroll', show, { passive: true });
  show();
}

/** Marks the section on the screen in the table of contents. */
export function followContents(rootMargin: string, { isSmooth = false } = {}) {
  const links = [...document.querySelectorAll<HTMLAnchorElement>('.toc-link')];
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue;
        // Only sections that come into view change the marks, so the last one stays marked while
        // none is there.
        for (const link of links) link.classList.toggle('active', link.hash === `#${target.id}`);
      }
    },
    { rootMargin },
  );
  for (const section of document.querySelectorAll('section[id]')) observer.observe(section);
  // With reduced motion the links keep the browser's own jump.
  if (!isSmooth || matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  for (const link of links) {
    link.addEventListener('click', (event) => {
      // This also keeps the section's hash out of the address.
      event.preventDefault();
      document.getElementById(link.hash.slice(1))?.scrollIntoView({ behavior: 'smooth' });
    });
  }
}

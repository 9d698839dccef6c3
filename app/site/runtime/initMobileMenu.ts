/** The menu of older pages, which do not have the site's header with its own menu. */
export function initMobileMenu() {
  const [toggle, menu, openIcon, closeIcon] = [
    'menu-toggle',
    'mobile-menu',
    'menu-icon-open',
    'menu-icon-close',
  ].map((id) => document.getElementById(id));
  // Does nothing unless all four elements exist. The mark prevents a second set of listeners, with
  // which one click would open the menu and close it again.
  if (!toggle || !menu || !openIcon || !closeIcon || toggle.dataset.menuBound) return;
  toggle.dataset.menuBound = 'true';

  // The attribute is the only record of the state, so it can't differ from what screen readers
  // announce.
  const isOpen = () => toggle.getAttribute('aria-expanded') === 'true';
  const setOpen = (open: boolean) => {
    toggle.setAttribute('aria-expanded', String(open));
    menu.classList.toggle('hidden', !open);
    openIcon.classList.toggle('hidden', open);
    closeIcon.classList.toggle('hidden', !open);
    // Keeps the page behind the open menu from scrolling.
    document.body.style.overflow = open ? 'hidden' : '';
  };
  toggle.addEventListener('click', () => setOpen(!isOpen()));
  menu.addEventListener('click', ({ target }) => {
    // The click may land on an element inside a link. A link within the page loads nothing new, so
    // the menu must close itself.
    if (target instanceof Element && target.closest('a')) setOpen(false);
  });
  document.addEventListener('keydown', ({ key }) => {
    if (key === 'Escape' && isOpen()) setOpen(false);
  });
}

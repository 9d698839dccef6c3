const place = document.querySelector<HTMLElement>('[data-live]');

/** The module is larger than the page, so it loads only when the reader gets near it. */
const observer = new IntersectionObserver(
  (entries) => {
    if (!place || !entries.some(({ isIntersecting }) => isIntersecting)) return;
    observer.disconnect();
    const { lang, classList } = document.documentElement;
    const theme = classList.contains('dark') ? 'dark' : 'light';
    const frame = document.createElement('iframe');
    frame.src = `${place.dataset.live}?theme=${theme}&lang=${lang}`;
    frame.title = place.dataset.name ?? '';
    frame.allow = 'autoplay';
    // The styles give the frame a fixed height, so it must not grow with the module.
    frame.dataset.tavrinEmbed = '';
    frame.dataset.tavrinResize = 'false';
    place.append(frame);
    window.addEventListener('languageChanged', () => {
      frame.title = place.dataset.name ?? '';
    });
  },
  { rootMargin: '200px' },
);
if (place) observer.observe(place);

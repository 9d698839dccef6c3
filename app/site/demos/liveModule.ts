const place = document.querySelector<HTMLElement>('[data-live]');

/** The module itself comes when somebody gets near, since it is larger than the page around it. */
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
    // Its place is as high as it gets.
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

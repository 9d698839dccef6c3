/*
 * Keeps the example's frame, titles and markup in step with the chosen module and the page's
 * language, and copies the markup on request.
 */
import { describeFrame, EMBED_MODULES, type EmbedModule, EXAMPLE_TITLE } from './modules';

const COPIED_MS = 2000;

const picker = document.querySelector<HTMLSelectElement>('#module');
const frame = document.querySelector<HTMLIFrameElement>('[data-tavrin-embed]');
const code = document.querySelector('#code');
const copy = document.querySelector<HTMLButtonElement>('#copy');

/** Shows the chosen module, and the markup that shows it on another page. */
function update() {
  if (!picker || !frame || !code) return;
  const lang = document.documentElement.lang.startsWith('en') ? 'en' : 'zh-CN';
  for (const option of picker.options)
    option.text = EMBED_MODULES[option.value as EmbedModule][lang];
  document.title = lang === 'en' ? String(window.i18n.t('embed_gallery.title')) : EXAMPLE_TITLE;

  const { address, title, markup } = describeFrame(picker.value as EmbedModule, lang);
  // The attribute is compared because the property would give the full address. An unchanged
  // module thus doesn't load again.
  if (frame.getAttribute('src') !== address) frame.src = address;
  frame.title = title;
  code.textContent = markup;
}

picker?.addEventListener('change', update);
window.addEventListener('i18nReady', update);
update();

copy?.addEventListener('click', async () => {
  const say = (name: string) => {
    copy.textContent = String(window.i18n.t(`embed_gallery.${name}`));
  };
  // Success and failure are both handled here, so the button returns to its usual word after 2 s
  // either way.
  await navigator.clipboard.writeText(code?.textContent ?? '').then(
    () => say('copied'),
    () => say('error'),
  );
  setTimeout(say, COPIED_MS, 'copy');
});

import type { PRIVACY_LISTS } from './legalLists';

/** Runs `render` now, and again whenever the texts of the page change. */
export function followTexts(render: () => void) {
  window.addEventListener('i18nReady', render);
  window.addEventListener('languageChanged', render);
  render();
}

/** Fills the lists and tables of a legal page. An element without a text keeps what the page holds. */
export function renderLegalLists(page: string, lists: typeof PRIVACY_LISTS) {
  for (const [id, [key, shape]] of Object.entries(lists)) {
    const value = window.i18n?.t(`${page}.sections.${key}`, { returnObjects: true });
    if (shape === 'list') renderList(id, value);
    if (shape === 'headers') renderCells(id, 'th', value);
    if (shape === 'rows') renderRows(id, value);
  }
}

const renderList = (containerId: string, items: unknown) => renderCells(containerId, 'li', items);

function renderCells(containerId: string, tagName: string, cells: unknown) {
  const container = document.getElementById(containerId);
  if (container && Array.isArray(cells)) container.replaceChildren(...createCells(tagName, cells));
}

function renderRows(containerId: string, rows: unknown) {
  const container = document.getElementById(containerId);
  if (!container || !Array.isArray(rows)) return;
  const elements = rows.map((cells) => {
    const row = document.createElement('tr');
    row.append(...createCells('td', cells));
    return row;
  });
  container.replaceChildren(...elements);
}

/** The texts contain emphasis and links. As they are the site's own, they are safe as markup. */
const createCells = (tagName: string, cells: readonly string[]) =>
  cells.map((innerHTML) => Object.assign(document.createElement(tagName), { innerHTML }));

/** Lets buttons with the ids `tab-…` show one panel each, out of those with the ids `content-…`. */
export function createTabs(names: readonly string[]) {
  const switchTab = (chosen: string) => {
    for (const name of names) {
      const isChosen = name === chosen;
      const tab = document.getElementById(`tab-${name}`);
      tab?.classList.toggle('is-active', isChosen);
      tab?.setAttribute('aria-pressed', String(isChosen));
      document.getElementById(`content-${name}`)?.classList.toggle('is-shown', isChosen);
    }
  };
  for (const name of names) {
    document.getElementById(`tab-${name}`)?.addEventListener('click', () => switchTab(name));
  }
  return Object.assign(window, { switchTab }).switchTab;
}

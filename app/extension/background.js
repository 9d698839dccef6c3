// The button in the toolbar always opens another tab.
chrome.action.onClicked.addListener(() => {
  chrome.tabs.create({ url: 'index.html' });
});

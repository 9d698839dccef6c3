/** Whether the page has replaced its launch screen, and all parts that load later are there. */
export const isLoaded = () => !document.querySelector('.launch-screen, [data-loading]');

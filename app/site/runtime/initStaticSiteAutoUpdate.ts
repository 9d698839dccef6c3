/**
 * Asks the server for the site's version every half hour and whenever the page becomes visible,
 * and reloads once it differs from the first answer. A new version is only noted as pending;
 * `scheduleAutoReload` then decides whether to reload now or look again later. Interactions, focus
 * changes and its own timer all lead back to it, and it does nothing while no version is pending.
 */
const VERSION_CHECK_URL = '/version.json';
const VERSION_CHECK_INTERVAL = 30 * 60_000;
const AUTO_RELOAD_IDLE_MS = 5000;
const EDITING_WAIT_MS = 1000;

const ACTIVITIES = ['pointerdown', 'pointermove', 'keydown', 'scroll', 'wheel', 'touchstart'];

/** Reloads the page when the site has a newer version and the reader is idle. */
export function initStaticSiteAutoUpdate() {
  let lastInteractionAt = Date.now();
  let currentVersionSignature: string | null = null;
  let pendingReloadSignature: string | null = null;
  let pendingReloadTimer: ReturnType<typeof setTimeout> | undefined;

  // Each interaction pushes a pending reload back by the full idle time.
  const markInteraction = () => {
    lastInteractionAt = Date.now();
    scheduleAutoReload();
  };
  for (const activity of ACTIVITIES) {
    window.addEventListener(activity, markInteraction, { passive: true });
  }
  window.addEventListener('focus', markInteraction);
  document.addEventListener('focusin', scheduleAutoReload);
  document.addEventListener('focusout', scheduleAutoReload);
  document.addEventListener('visibilitychange', () => {
    // Leaving the page is the moment for a pending reload. Coming back counts as an interaction
    // and asks for the version again.
    if (document.hidden) return scheduleAutoReload();
    markInteraction();
    checkForStaticSiteUpdate();
  });
  setInterval(checkForStaticSiteUpdate, VERSION_CHECK_INTERVAL);

  async function checkForStaticSiteUpdate() {
    const signature = getVersionSignature(await fetchVersionInfo());
    if (!signature) return;
    // The first usable answer becomes the version to compare with and never causes a reload. After
    // `1::`, a later `2::` does.
    currentVersionSignature ??= signature;
    if (signature === currentVersionSignature) return;
    pendingReloadSignature = signature;
    scheduleAutoReload();
  }

  function scheduleAutoReload() {
    if (!pendingReloadSignature) return;
    // At most one timer runs, however many events arrive.
    clearTimeout(pendingReloadTimer);
    const idle = Date.now() - lastInteractionAt;
    if (document.hidden) {
      performAutoReload();
    } else if (hasFocusedEditableElement()) {
      // Looks again each second for as long as a field has the focus.
      pendingReloadTimer = setTimeout(scheduleAutoReload, EDITING_WAIT_MS);
    } else if (idle >= AUTO_RELOAD_IDLE_MS) {
      performAutoReload();
    } else {
      // Waits only for the rest of the idle time: after 2000 ms without interaction, 3000 ms
      // remain. The tests then run again, as the focus may have moved.
      pendingReloadTimer = setTimeout(scheduleAutoReload, AUTO_RELOAD_IDLE_MS - idle);
    }
  }

  function performAutoReload() {
    clearTimeout(pendingReloadTimer);
    pendingReloadSignature = null;
    location.reload();
  }
}

async function fetchVersionInfo(): Promise<{ version?: unknown; buildTime?: unknown } | null> {
  try {
    // The changing query and `no-store` keep a cached answer from hiding a new version.
    const response = await fetch(`${VERSION_CHECK_URL}?t=${Date.now()}`, { cache: 'no-store' });
    return response.ok ? await response.json() : null;
  } catch {
    // Being offline or getting broken JSON counts as no answer, and the next check tries again.
    return null;
  }
}

function getVersionSignature(info: Awaited<ReturnType<typeof fetchVersionInfo>>): string | null {
  const { version, buildTime } = info ?? {};
  // One of the two values is enough: version `2` without a build time gives `2::`. With neither
  // there is no signature, and the check ends without a change.
  return version || buildTime ? `${version ?? ''}::${buildTime ?? ''}` : null;
}

/** Whether the reader may be typing. Any frame counts, since the page can't see the focus inside it. */
function hasFocusedEditableElement(): boolean {
  const focused = document.activeElement;
  return (
    focused instanceof HTMLElement &&
    (focused.isContentEditable || focused.matches('input, textarea, select, iframe'))
  );
}

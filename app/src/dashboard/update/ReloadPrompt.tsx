/*
 * Looks for a newer published version in the background and shows a card that offers it.
 * `watchVersions` runs while the component is mounted and hands a newer version to the state,
 * which makes the card appear. Both buttons store the version as dismissed, because
 * `installUpdate` does so too, and later checks then skip it until another version is published.
 * The card is not rendered until a first newer version is found; after that it stays on the page
 * and is only moved out of view.
 */
import { RefreshCwIcon, SparklesIcon, XIcon } from 'lucide-react';
import { useEffect, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { APP_VERSION } from '../../services/appVersion';
import { readText } from '../../storage/storedText';
import { Button } from '../../ui/Button';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { type AppVersionInfo, checkForNewerVersion, getVersionNotes } from './appVersionInfo';
import { DISMISSED_VERSION_KEY, dismissVersion, installUpdate } from './installUpdate';

declare global {
  interface Window {
    /** While this is truthy, the page does not look for updates. */
    __TAVRIN_IDLE__?: unknown;
  }
}

const HOUR_MS = 3_600_000;
const SHORTEST_PAUSE_MS = 60_000;

/** Offers a newer version, once for each version. */
export default function ReloadPrompt() {
  const { t, i18n } = useTranslation();
  const titleId = useId();
  const [info, setInfo] = useState<AppVersionInfo | null>(null);
  const [state, setState] = useState<'hidden' | 'shown' | 'downloading'>('hidden');

  // The returned stop function is the effect's cleanup, so unmounting ends the checks.
  useEffect(
    () =>
      watchVersions((newer) => {
        setInfo(newer);
        setState('shown');
      }),
    [],
  );

  if (!info) return null;
  // Downloading counts as not shown, so the card slides away as soon as either button is pressed.
  const isShown = state === 'shown';
  return (
    // As a normal part of the page, it can't be used while a dialog is open.
    <div
      role="dialog"
      aria-labelledby={titleId}
      inert={!isShown}
      className={`fixed inset-x-3 bottom-[calc(12px+env(safe-area-inset-bottom))] z-(--layer-navigation) rounded-inner border border-line bg-raised/90 p-4 text-ink shadow-popover backdrop-blur-xl transition-[translate,visibility] duration-500 ease-out motion-reduce:transition-none sm:right-6 sm:bottom-6 sm:left-auto sm:w-96 ${
        isShown
          ? 'starting:translate-y-[150%] sm:starting:translate-x-[150%] sm:starting:translate-y-0'
          : 'invisible translate-y-[150%] sm:translate-x-[150%] sm:translate-y-0'
      }`}
    >
      <div className="flex gap-3">
        <span className="relative grid size-12 shrink-0 place-items-center rounded-control bg-linear-to-br from-indigo-500 to-violet-600 text-white">
          <SparklesIcon className="size-5" />
          <span className="absolute -top-1 -right-1 size-3 rounded-full border-2 border-raised bg-success motion-safe:animate-pulse" />
        </span>
        <div className="min-w-0 flex-1">
          <h2 id={titleId} className="pe-8 font-semibold text-body">
            {t('pwa.updateAvailable')} v{info.version}
          </h2>
          <p className="custom-scrollbar mt-1 max-h-20 mask-b-from-[calc(100%-12px)] overflow-y-auto overscroll-contain whitespace-pre-line pb-3 text-muted text-note">
            {getVersionNotes(info, i18n.language) || t('pwa.updateDescription')}
          </p>
        </div>
      </div>
      <ModuleHeaderButton
        title={t('pwa.dismiss')}
        className="absolute top-2 right-2"
        onClick={() => {
          // `info` is kept, as clearing it would remove the card at once instead of letting it
          // slide out.
          setState('hidden');
          dismissVersion(info);
        }}
      >
        <XIcon />
      </ModuleHeaderButton>
      <Button
        className="mt-2 w-full"
        onClick={() => {
          setState('downloading');
          installUpdate(info);
        }}
      >
        <RefreshCwIcon className={state === 'downloading' ? 'motion-safe:animate-spin' : ''} />
        {t('common.download')}
      </Button>
    </div>
  );
}

/** Checks now, every hour, and when the user comes back. Returns a function that stops it. */
function watchVersions(onNewer: (info: AppVersionInfo) => void): () => void {
  // Zero lets the first check pass the pause below.
  let checkedAt = 0;
  const stopped = new AbortController();
  const { signal } = stopped;

  const check = async () => {
    // Tested before the time is noted, so a skipped check doesn't use up the pause.
    if (window.__TAVRIN_IDLE__) return;
    if (Date.now() - checkedAt <= SHORTEST_PAUSE_MS) return;
    // Noted before the request, because coming back can fire both events below: the second finds
    // almost no time passed and stops. After exactly 60,000 ms a check is still refused.
    checkedAt = Date.now();
    const info = await checkForNewerVersion(APP_VERSION);
    // The component may have been unmounted during the request. The dismissed version is read
    // after each answer, so a dismissal since the last check counts.
    if (!info || signal.aborted || info.version === readText(DISMISSED_VERSION_KEY)) return;
    onNewer(info);
  };

  check();
  document.addEventListener('visibilitychange', () => document.hidden || check(), { signal });
  window.addEventListener('focus', check, { signal });
  const timer = setInterval(check, HOUR_MS);
  // The signal removes the two listeners by itself, but a timer has to be cleared by hand.
  signal.addEventListener('abort', () => clearInterval(timer));
  return () => stopped.abort();
}

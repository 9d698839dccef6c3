/*
 * Ends the help with the version number, a link to the changelog and a button that first looks for
 * an update and then installs it. `newer` decides which of the two a press does, and `state`
 * drives the label, the icon and the lock against a second press. A found version also brings its
 * notes, in the current language.
 */
import { CheckIcon, RefreshCwIcon } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { APP_VERSION } from '../../services/appVersion';
import { getWebUrl } from '../../services/getWebUrl';
import { Button } from '../../ui/Button';
import {
  type AppVersionInfo,
  fetchAppVersionInfo,
  getVersionNotes,
  isNewerVersion,
} from '../update/appVersionInfo';
import { installUpdate } from '../update/installUpdate';

/**
 * How long the button confirms that there is no newer version before it offers the check again.
 */
const UP_TO_DATE_MS = 3000;

/** Shows the version of the application, and looks for a newer one. */
export function HelpFooter({ onClose }: { onClose: () => void }) {
  const { t, i18n } = useTranslation();
  const [state, setState] = useState<'idle' | 'busy' | 'upToDate'>('idle');
  const [newer, setNewer] = useState<AppVersionInfo | null>(null);
  const notes = newer && getVersionNotes(newer, i18n.language);

  useEffect(() => {
    if (state !== 'upToDate') return;
    // `setTimeout` passes its third argument on, so this calls `setState('idle')`. The cleanup
    // stops the timer if the state changes or the footer goes away first.
    const timer = setTimeout(setState, UP_TO_DATE_MS, 'idle');
    return () => clearTimeout(timer);
  }, [state]);

  const update = async () => {
    // The button is marked with `aria-disabled` only, so it keeps the focus but still receives
    // clicks. This line is what prevents a second request or installation.
    if (state === 'busy') return;
    setState('busy');
    // Set by an earlier press that found a version, so checking and installing always take two
    // presses.
    if (newer) {
      // The button stays busy, as the update ends with a reload of the page or in another window.
      installUpdate(newer);
      return;
    }
    const info = await fetchAppVersionInfo();
    const isNewer = isNewerVersion(info, APP_VERSION);
    if (isNewer) setNewer(info);
    // Without an answer, it is unknown whether this is the newest version.
    setState(info && !isNewer ? 'upToDate' : 'idle');
  };

  // When idle, the label depends on `newer`: with version 2.1.0 found, it ends in `(v2.1.0)`;
  // otherwise it offers the check.
  const label = {
    idle: newer ? `${t('pwa.updateAvailable')} (v${newer.version})` : t('pwa.checkUpdate'),
    busy: t('common.loading'),
    upToDate: t('pwa.upToDate'),
  }[state];

  // The live region holds both the notes and the button, so screen readers announce the found
  // notes and each new label without a move of the focus.
  return (
    <footer className="mt-8 flex flex-wrap items-center gap-3 max-md:flex-col">
      <p className="text-hint text-muted max-md:text-center md:me-auto">
        Tavrin v{newer?.version ?? APP_VERSION}
        <br />
        Zuzo → Zara
        <br />
        <a
          href={getWebUrl('/changelog')}
          target="_blank"
          rel="noopener noreferrer"
          className="touch-target underline underline-offset-2 hover:text-ink"
        >
          {t('common.changelog')}
        </a>
      </p>
      <div aria-live="polite" className="contents">
        {notes && (
          <div className="w-full rounded-inner bg-accent-soft px-5 py-4 md:-order-1">
            <h3 className="font-semibold text-accent-ink text-note">
              {t('pwa.updateDescription')}
            </h3>
            <p className="mt-1 whitespace-pre-line text-note wrap-anywhere">{notes}</p>
          </div>
        )}
        <Button
          look="plain"
          aria-disabled={state === 'busy'}
          onClick={update}
          className="aria-disabled:cursor-progress aria-disabled:opacity-60"
        >
          {state === 'upToDate' ? (
            <CheckIcon />
          ) : (
            <RefreshCwIcon className={state === 'busy' ? 'motion-safe:animate-spin' : ''} />
          )}
          {label}
        </Button>
      </div>
      <Button onClick={onClose}>{t('settings.understood')}</Button>
    </footer>
  );
}

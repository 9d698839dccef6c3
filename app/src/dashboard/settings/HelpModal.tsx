/*
 * Puts the settings dialog together: a header that stays in place above a scrolling body with the
 * title, the sections, the shortcuts and the footer. Preferences arrive as separate props, are
 * gathered into one object and handed down. The integrations open either in a window of the
 * desktop application or, without a suitable bridge, in a second dialog rendered inside this one.
 * That second dialog can lead on to the data dialog, which closes both.
 */
import { PlugIcon } from 'lucide-react';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { DEFAULT_SHORTCUTS } from '../../records/appShortcuts';
import { getWebUrl } from '../../services/getWebUrl';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { Chip } from '../../ui/Chip';
import { Dialog } from '../../ui/Dialog';
import { ScrollArea } from '../../ui/ScrollArea';
import type { Preferences } from '../usePreferences';
import { APP_ICON_URL } from './appIcon';
import { HelpFooter } from './HelpFooter';
import { HelpHeader } from './HelpHeader';
import { HelpSections } from './HelpSections';
import type { MindSectionProps } from './sections/MindSection';
import { ShortcutSettings } from './shortcuts/ShortcutSettings';

/**
 * Rendered for the first time when the user asks for the integrations, so opening the settings
 * does not load this code.
 */
const CloudIntegrations = lazyWithRetry(
  () => import('./integrations/CloudIntegrations'),
  'cloud-integrations',
  null,
);

/**
 * Preferences are spread over the props here, so the single object that the sections expect is
 * left out of the type.
 */
type HelpModalProps = Preferences &
  Omit<MindSectionProps, 'preferences'> & {
    defaultShortcuts?: typeof DEFAULT_SHORTCUTS;
    /** May stay mounted while closed. Each opening starts in the same state. */
    isOpen?: boolean;
    onClose: () => void;
    /**
     * If this is missing, the header gets no handler and shows no data button.
     */
    setShowDataModal?: (shown: boolean) => void;
  };

/** The settings dialog. It explains each module beside the settings that belong to it. */
export default function HelpModal({
  isOpen = true,
  onClose,
  setShowDataModal,
  showReframer,
  setShowReframer,
  defaultShortcuts,
  ...preferences
}: HelpModalProps) {
  const titleId = useId();
  // The dialog for integrations replaces this one, which is kept and shown again afterwards.
  const [showsIntegrations, setShowsIntegrations] = useState<boolean | null>(null);
  // Transparent rather than closed, because the integrations dialog is a child of this one. Of the
  // three states, null means never opened and renders nothing, while false keeps the child mounted
  // but closed.
  const place = showsIntegrations ? 'opacity-0!' : '';
  return (
    <Dialog
      isOpen={isOpen}
      onClose={onClose}
      aria-labelledby={titleId}
      className={`flex max-h-[85dvh] max-w-5xl flex-col overflow-hidden bg-page p-0 ${place}`}
    >
      <HelpHeader
        preferences={preferences}
        onData={setShowDataModal && (() => setShowDataModal(true))}
        onClose={onClose}
      />
      <ScrollArea axis="managed" className="min-h-0 px-4 pb-6 md:px-8">
        <HelpTitle
          id={titleId}
          onClose={onClose}
          onIntegrations={() => setShowsIntegrations(true)}
        />
        <HelpSections
          preferences={preferences}
          showReframer={showReframer}
          setShowReframer={setShowReframer}
        />
        <ShortcutSettings {...preferences} defaultShortcuts={defaultShortcuts} />
        <HelpFooter onClose={onClose} />
      </ScrollArea>
      {showsIntegrations !== null && (
        <CloudIntegrations
          isOpen={showsIntegrations}
          onClose={() => setShowsIntegrations(false)}
          onAccount={() => {
            // This component may stay mounted after closing. If the flag stayed true, the next
            // opening would show the integrations again over a transparent dialog.
            setShowsIntegrations(false);
            onClose();
            setShowDataModal?.(true);
          }}
        />
      )}
    </Dialog>
  );
}

type HelpTitleProps = { id: string; onClose: () => void; onIntegrations: () => void };

function HelpTitle({ id, onClose, onIntegrations }: HelpTitleProps) {
  const { t } = useTranslation();
  // In a plain browser there is no bridge, and the empty object leaves both names undefined. The
  // functions are taken off the bridge, so they must work without it as their this.
  const { settingsGetState, settingsOpen } = getDesktopBridge() ?? {};
  const openIntegrations = () => {
    // Both functions must exist for the desktop route, though the first is just tested for and not
    // called. A bridge that lacks either one falls back to the dialog in the page.
    if (!settingsGetState || !settingsOpen) return onIntegrations();
    onClose();
    settingsOpen({ tab: 'mcp' });
  };
  return (
    <div className="flex flex-wrap items-center gap-3 pt-2 pb-6 md:pb-8">
      <img src={APP_ICON_URL} alt="TAVRIN" className="size-9 md:size-11" />
      <h2 id={id} className="me-auto font-bold text-xl md:text-2xl tracking-tight">
        {t('settings.title')}
      </h2>
      <a
        href={getWebUrl('/product')}
        target="_blank"
        rel="noopener noreferrer"
        className="chip press"
      >
        {t('helpModal.nefoPhilosophy')}
      </a>
      <Chip onClick={openIntegrations}>
        <PlugIcon />
        {t('helpModal.configureMcp')}
      </Chip>
    </div>
  );
}

/*
 * Shows a header button and, from its first press on, the lazily loaded dialog behind it.
 * Preferences and the reframer setting come from hooks and are handed to the dialog. A request for
 * the data panel leaves this page for the address with `?panel=data`.
 */
import { CircleQuestionMarkIcon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getWebUrl } from '../../services/getWebUrl';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { DialogBoundary } from '../DialogBoundary';
import { usePreferences } from '../usePreferences';
import { useReframerPreference } from '../useReframerPreference';

const HelpModal = lazyWithRetry(
  () => import('../settings/HelpModal'),
  'standalone-help-modal',
  null,
);

/** Opens the same help and settings as on the dashboard. */
export function HelpButton() {
  const { t } = useTranslation();
  const preferences = usePreferences();
  const [showReframer, setShowReframer] = useReframerPreference();
  // Null until the first press, so nothing of the dialog is rendered before it. Closing sets
  // false, not null, which keeps the boundary and the dialog mounted.
  const [isOpen, setOpen] = useState<boolean | null>(null);
  const close = () => setOpen(false);
  return (
    <>
      <ModuleHeaderButton title={t('nav.help')} onClick={() => setOpen(true)}>
        <CircleQuestionMarkIcon />
      </ModuleHeaderButton>
      {isOpen !== null && (
        <DialogBoundary title="settings.title" isOpen={isOpen} onClose={close}>
          <HelpModal
            {...preferences}
            isOpen={isOpen}
            showReframer={showReframer}
            setShowReframer={setShowReframer}
            onClose={close}
            setShowDataModal={() => location.assign(getWebUrl('/?panel=data'))}
          />
        </DialogBoundary>
      )}
    </>
  );
}

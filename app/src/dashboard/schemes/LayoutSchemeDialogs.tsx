/*
 * Asks for the name of a new layout scheme, settles a clash with an equal saved layout, and
 * reports a loaded, restored or deleted layout with a way to undo it. The state lives in the two
 * hook results passed in as props. The save dialog hands a trimmed name to `saveLayoutScheme`,
 * which saves at once or sets `duplicate`; that opens the second dialog, which answers through
 * `resolveDuplicateScheme`. The typed name is kept as a stored draft, so it outlasts a dialog
 * closed by a press beside it.
 */
import { type FormEvent, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { readDraft, storeDraft } from '../../storage/drafts';
import { Button } from '../../ui/Button';
import { Dialog } from '../../ui/Dialog';
import { selectOffered } from '../../ui/selectOffered';
import { TextField } from '../../ui/TextField';
import { Toast } from '../../ui/Toast';
import { formatShortDateTime } from '../../utils/dateUtils';
import type { DashboardLayout } from '../layout/useDashboardLayout';
import type { LayoutSchemes } from './useLayoutSchemes';

type LayoutSchemeDialogsProps = {
  dashboard: Pick<DashboardLayout, 'replacement' | 'forgetReplacement' | 'undoLayout'>;
  schemes: LayoutSchemes;
};

/** The questions and messages about schemes. They can follow a change in any list of schemes. */
export default function LayoutSchemeDialogs({ dashboard, schemes }: LayoutSchemeDialogsProps) {
  const { t } = useTranslation();
  const { deletedScheme } = schemes;
  // Three cases: `undefined` means there is nothing to report, `null` that the default layout was
  // restored, and a string is the name of the loaded scheme. A plain truth test below would lose
  // the message for `null`.
  const { replacement } = dashboard;
  return (
    <>
      <SaveSchemeDialog schemes={schemes} />
      <DuplicateLayoutDialog schemes={schemes} />
      {replacement !== undefined && (
        <Toast
          message={
            replacement === null
              ? t('layout.defaultRestored')
              : t('layout.schemeLoaded', { name: replacement })
          }
          onUndo={dashboard.undoLayout}
          onClose={dashboard.forgetReplacement}
        />
      )}
      {deletedScheme && (
        <Toast
          message={t('layout.schemeDeleted', { name: deletedScheme.name })}
          onUndo={schemes.restoreDeletedScheme}
          onClose={() => schemes.setDeletedScheme(null)}
        />
      )}
    </>
  );
}

/** Holds the name that the user types, in case of a press beside the dialog. */
const NAME_KEY = 'nefo-layout-saved-name-draft';

function SaveSchemeDialog({ schemes }: { schemes: LayoutSchemes }) {
  const { t } = useTranslation();
  const titleId = useId();
  const close = () => schemes.setIsSaveDialogOpen(false);
  // The field is uncontrolled, so its text is read from the form on submit. This covers a
  // suggested name that the user never touched, for which no draft exists.
  const save = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    const name = String(new FormData(event.currentTarget).get('name')).trim();
    // A name made only of spaces is trimmed to nothing; the dialog then stays open and the draft
    // is kept.
    if (!name) return;
    // Without this, the next opening would offer the name just used instead of a fresh suggestion.
    storeDraft(NAME_KEY, null);
    close();
    schemes.saveLayoutScheme(name);
  };

  return (
    <Dialog isOpen={schemes.isSaveDialogOpen} onClose={close} aria-labelledby={titleId}>
      <form onSubmit={save}>
        <h2 id={titleId} className="mb-4 font-semibold text-body">
          {t('layout.saveSchemeTitle')}
        </h2>
        <SchemeNameField />
        <div className="mt-6 flex flex-wrap justify-end gap-2">
          <Button
            look="plain"
            onClick={() => {
              // Cancelling discards the typed name. `onClose` of the dialog calls only `close`,
              // which keeps it.
              storeDraft(NAME_KEY, null);
              close();
            }}
          >
            {t('common.cancel')}
          </Button>
          <Button type="submit">{t('layout.saveButton')}</Button>
        </div>
      </form>
    </Dialog>
  );
}

/**
 * A component of its own, since the dialog is mounted long before it opens: the suggested name holds
 * the time at which the field appears.
 */
function SchemeNameField() {
  const { t, i18n } = useTranslation();
  const time = formatShortDateTime(new Date().toISOString(), i18n.language);
  const offered = `${t('layout.defaultSchemeName')} ${time}`;
  // Read once, when the field appears. Later keystrokes go to the draft alone and need no render.
  // Emptying the field stores `null`, so the next opening shows the suggested name again.
  const [written] = useState(() => readDraft(NAME_KEY));
  return (
    <TextField
      name="name"
      label={t('layout.inputPlaceholder')}
      placeholder={t('layout.inputPlaceholder')}
      defaultValue={written ?? offered}
      onChange={({ target }) => storeDraft(NAME_KEY, target.value || null)}
      onKeyDown={({ key }) => key === 'Escape' && storeDraft(NAME_KEY, null)}
      autoFocus
      autoComplete="off"
      onFocus={selectOffered(offered)}
    />
  );
}

/**
 * Closing this dialog without an answer only clears `duplicate`, so nothing is saved. `false` adds
 * a second scheme with the same layout, and `true` gives the matching scheme the new name.
 */
function DuplicateLayoutDialog({ schemes }: { schemes: LayoutSchemes }) {
  const { t } = useTranslation();
  const id = useId();
  // The dialog still shows the name while it fades out.
  const [shown, show] = useState(schemes.duplicate);
  // Setting state during rendering makes React render again at once, before the dialog is drawn
  // with an old name. The comparison with `shown` ends the repetition, and skipping `null` keeps
  // the last name for the fade.
  if (schemes.duplicate && schemes.duplicate !== shown) show(schemes.duplicate);

  return (
    <Dialog
      isOpen={schemes.duplicate !== null}
      onClose={() => schemes.setDuplicate(null)}
      role="alertdialog"
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-text`}
    >
      <h2 id={`${id}-title`} className="font-semibold text-body">
        {t('layout.sameLayoutFound')}
      </h2>
      <p id={`${id}-text`} className="mt-2 text-muted wrap-anywhere">
        {t('layout.sameLayoutDesc', { name: shown?.matchedName })}
      </p>
      <div className="mt-6 flex flex-wrap justify-end gap-2">
        <Button look="plain" onClick={() => schemes.resolveDuplicateScheme(false)}>
          {t('layout.createAnyway')}
        </Button>
        <Button autoFocus onClick={() => schemes.resolveDuplicateScheme(true)}>
          {t('layout.mergeToExisting')}
        </Button>
      </div>
    </Dialog>
  );
}

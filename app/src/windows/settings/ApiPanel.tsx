/*
 * Shows the API tab of the settings: the address and access key, request examples, and notes. The
 * `cloudKey` object supplies the state and carries out the key actions and copying, while the
 * cards here keep only the open question and the chosen example. The key is readable only as long
 * as `token` is set. Examples are built from the address and the language and are not given the
 * token.
 */
import { ExternalLinkIcon } from 'lucide-react';
import { useState } from 'react';
import { CLOUD_TASKS_API_URL } from '../../services/cloudApi';
import { Button } from '../../ui/Button';
import { Card } from '../../ui/Card';
import { Dialog } from '../../ui/Dialog';
import { SelectField } from '../../ui/SelectField';
import { API_EXAMPLES, type ApiExample, buildApiExample } from './buildApiExample';
import { Code, CopyRow, type KeyPanelProps, KeyStatus } from './PanelParts';

export function ApiPanel(props: KeyPanelProps) {
  const texts = props.settings.copy.api;
  return (
    <>
      <KeyCard {...props} />
      <h2 className="font-semibold text-body">{texts.examples}</h2>
      <ExampleCard {...props} />
      <h2 className="font-semibold text-body">{texts.notes}</h2>
      <Card className="flex flex-col gap-2 text-muted">
        <p>{texts.syncNote}</p>
        <p>{texts.securityNote}</p>
        <p>{texts.limitsNote}</p>
      </Card>
    </>
  );
}

/**
 * A mask of fixed length, which does not depend on the key.
 */
const HIDDEN = '•'.repeat(24);

/**
 * The key has three appearances. With a `token` it is shown and can be copied; with a key but no
 * `token` the mask is shown and copying is off; without a key there is a dash.
 */
function KeyCard({ settings, cloudKey }: KeyPanelProps) {
  const { state, token, busy, manage, refresh, copy } = cloudKey;
  // Undefined means that the dialog is closed. Otherwise the value is both the question to show
  // and the action to run.
  const [asked, ask] = useState<'rotate' | 'revoke'>();
  const texts = settings.copy.api;
  // Also false while the state has not arrived, so the panel first looks as if there were no key.
  const hasKey = Boolean(state?.enabled);
  // Closes the dialog without waiting for the answer. The outcome shows in the card, through
  // `cloudKey`.
  const confirm = () => {
    if (asked) void manage(asked);
    ask(undefined);
  };
  // The first key is created at once, as there is none to lose. Replacing or revoking a key first
  // asks, since programs that use the old one would stop working. The dialog starts with the focus
  // on Cancel, so a hasty Enter changes nothing.
  return (
    <>
      <Card className="flex flex-col gap-3">
        <h2 className="font-semibold text-body">{texts.title}</h2>
        <p className="text-muted">{texts.description}</p>
        <CopyRow
          id="api-copy-url"
          title="API URL"
          label={texts.copy}
          disabled={!state}
          onCopy={() => copy(state?.url ?? '')}
        />
        <Code id="api-url">{state?.url || '—'}</Code>
        <CopyRow
          id="api-copy-key"
          title={texts.key}
          label={texts.copy}
          disabled={!token || busy}
          onCopy={() => copy(token)}
        />
        <Code id="api-key">{token || (hasKey ? HIDDEN : '—')}</Code>
        <p id="api-key-hint" className="text-muted text-note">
          {token ? texts.oneTime : hasKey ? texts.existing : texts.inactive}
        </p>
        <div className="flex flex-wrap gap-2">
          <Button
            id="api-rotate"
            disabled={busy || !state?.cloudReady}
            onClick={() => void (hasKey ? ask('rotate') : manage('rotate'))}
          >
            {hasKey ? texts.rotate : texts.generate}
          </Button>
          <Button
            look="plain"
            id="api-revoke"
            disabled={busy || !hasKey}
            onClick={() => ask('revoke')}
          >
            {texts.revoke}
          </Button>
          <Button look="plain" id="api-refresh" disabled={busy} onClick={refresh}>
            {texts.refresh}
          </Button>
        </div>
        <KeyStatus id="api-status" settings={settings} cloudKey={cloudKey} />
      </Card>
      <Dialog isOpen={asked !== undefined} onClose={() => ask(undefined)} aria-label={texts.key}>
        <p>{asked === 'revoke' ? texts.confirmRevoke : texts.confirmRotate}</p>
        <div className="mt-6 flex justify-end gap-2">
          <Button look="plain" autoFocus onClick={() => ask(undefined)}>
            {settings.copy.mcp.cancel}
          </Button>
          <Button look="danger" onClick={confirm}>
            {asked === 'revoke' ? texts.revoke : texts.rotate}
          </Button>
        </div>
      </Dialog>
    </>
  );
}

function ExampleCard({ settings, cloudKey: { state, copy } }: KeyPanelProps) {
  const [example, choose] = useState<ApiExample>('read');
  const texts = settings.copy.api;
  // Falls back to the built-in address until the state brings one, so there is an example to read
  // from the start. Copying stays off until the state is there.
  const text = buildApiExample(example, state?.url || CLOUD_TASKS_API_URL, settings.language);
  return (
    <Card className="flex flex-col gap-3">
      <SelectField
        id="api-example"
        label="API example"
        value={example}
        onChange={({ target }) => choose(target.value as ApiExample)}
      >
        {API_EXAMPLES.map((name) => (
          <option key={name} value={name}>
            {texts[name]}
          </option>
        ))}
      </SelectField>
      <CopyRow
        id="api-copy-example"
        label={texts.copy}
        disabled={!state}
        onCopy={() => copy(text)}
      />
      <Code id="api-example-code">{text}</Code>
      <p className="text-muted text-note">{texts.exampleHint}</p>
      <a
        href="cloud-api-docs.html"
        target="_blank"
        rel="noopener noreferrer"
        className="chip press self-start"
      >
        {texts.docs}
        <ExternalLinkIcon />
      </a>
    </Card>
  );
}

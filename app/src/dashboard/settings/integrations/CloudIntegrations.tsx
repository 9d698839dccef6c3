/*
 * Shows the dialog with the access key on top and, below it, tabs with addresses, scripts and a
 * prompt to copy. The state for copying and the loaded scripts live in the inner component and are
 * handed down to the key card and the panels. Each thing that can be copied has its own target
 * name, by which a label finds out whether the latest outcome concerns it. The tables of tabs and
 * panels share their keys, so a new tab needs an entry in both.
 */
import { ExternalLinkIcon, SmartphoneIcon, XIcon } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  CLOUD_BOARD_ITEMS_API_URL,
  CLOUD_MCP_URL,
  CLOUD_TASKS_API_URL,
} from '../../../services/cloudApi';
import { settings } from '../../../services/settings';
import { Button } from '../../../ui/Button';
import { Card } from '../../../ui/Card';
import { Dialog } from '../../../ui/Dialog';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { ScrollArea } from '../../../ui/ScrollArea';
import { Tabs } from '../../../ui/Tabs';
import { CopyField, CopyLabel } from './CopyField';
import { KeyCard } from './KeyCard';
import { type Copy, useCopy } from './useCopy';
import { useDownload } from './useDownload';
import { useScripts } from './useScripts';

type CloudIntegrationsProps = {
  /**
   * Counts as open if left out, so a host may also mount the dialog just when it is needed.
   */
  isOpen?: boolean;
  onClose: () => void;
  /** Opens the dialog for signing in and synchronising. */
  onAccount: () => void;
};

/** Sets up the access of phones, scripts and assistants to the user's data, in the browser. */
export default function CloudIntegrations({
  isOpen = true,
  onClose,
  onAccount,
}: CloudIntegrationsProps) {
  // The id of the title is written out here and on the heading inside, and the two must stay equal
  // for the dialog to have a name.
  return (
    <Dialog
      isOpen={isOpen}
      onClose={onClose}
      aria-labelledby="cloud-integrations-title"
      className="flex max-h-[90dvh] max-w-2xl flex-col overflow-hidden bg-page p-0"
    >
      <Integrations onClose={onClose} onAccount={onAccount} />
    </Dialog>
  );
}

/** A component of its own, which starts in the same state at each opening. */
function Integrations({ onClose, onAccount }: Omit<CloudIntegrationsProps, 'isOpen'>) {
  const { t } = useTranslation();
  const [tab, setTab] = useState<keyof typeof PANELS>('api');
  // One state for the key card and both panels, so a new outcome replaces the last one wherever it
  // was shown. Target names must therefore be unique across the whole dialog.
  const copy = useCopy();
  // Loaded here and not in the API panel, which is unmounted when the tab changes and would have
  // to load the scripts again on return.
  const examples = useScripts(SCRIPTS);
  // Needs the capital letter, as JSX would take a lowercase name for an HTML element.
  const Panel = PANELS[tab];
  return (
    <>
      <header className="flex items-center justify-between px-5 py-3">
        <h2 id="cloud-integrations-title" className="font-bold text-xl">
          MCP / API
        </h2>
        <ModuleHeaderButton autoFocus title={t('helpModal.integrations.back')} onClick={onClose}>
          <XIcon />
        </ModuleHeaderButton>
      </header>
      <ScrollArea className="flex min-h-0 flex-col gap-4 px-5 pb-5">
        <KeyCard copy={copy} onAccount={onAccount} />
        <div>
          <Tabs
            id="web"
            label="MCP / API"
            value={tab}
            onChange={(next) => {
              // Drops the last outcome, which would otherwise still be there when the user comes
              // back to this tab.
              copy.clear();
              setTab(next);
            }}
            tabs={TABS}
          />
        </div>
        <div
          role="tabpanel"
          id="web-integration-panel"
          aria-labelledby={`web-${tab}-tab`}
          className="flex flex-col gap-4"
        >
          <Panel copy={copy} examples={examples} />
        </div>
      </ScrollArea>
    </>
  );
}

/**
 * The keys are also the type of the selected tab. Both panels are function declarations, which are
 * hoisted, so they can be listed before they are defined.
 */
const PANELS = { api: ApiPanel, mcp: McpPanel };
/**
 * The ids must agree with those on the tab panel. For api this gives the label API and the id
 * web-api-tab, which the panel names as its label while that tab is selected.
 */
const TABS = (['api', 'mcp'] as const).map((value) => ({
  value,
  label: value.toUpperCase(),
  id: `web-${value}-tab`,
  panelId: 'web-integration-panel',
}));

/**
 * The API panel unpacks this list by position, tasks first and board second, so the order matters.
 * The literal types let the names serve as checked keys into the loaded scripts.
 */
const SCRIPTS = ['TAVRIN.scriptable', 'TAVRIN-Board.scriptable'] as const;

type ApiPanelProps = { copy: Copy; examples: ReturnType<typeof useScripts> };

/**
 * Offers each of the two addresses with a shortcut file and a script that belong to it. The
 * address of the documentation is derived from that of the tasks: the leading slash drops the path
 * and keeps the origin.
 */
function ApiPanel({ copy, examples: { scripts, reload } }: ApiPanelProps) {
  const { t } = useTranslation();
  const [tasks, board] = SCRIPTS;
  return (
    <>
      <Card className="flex flex-col gap-4">
        <h3 className="font-semibold text-body">{t('helpModal.integrations.apiAccess')}</h3>
        <Address copy={copy} target="tasks-url" name="BrainDump" url={CLOUD_TASKS_API_URL} />
        <div className="flex flex-wrap gap-2">
          <ShortcutFileLink name="TAVRIN-BrainDump.shortcut" />
          <ScriptButton copy={copy} reload={reload} target="script" script={scripts[tasks]} />
        </div>
        <Address copy={copy} target="board-url" name="Board" url={CLOUD_BOARD_ITEMS_API_URL} />
        <div className="flex flex-wrap gap-2">
          <ShortcutFileLink name="TAVRIN-Board.shortcut" />
          <ScriptButton copy={copy} reload={reload} target="board-script" script={scripts[board]} />
        </div>
      </Card>
      <OutsideLink href={new URL('/cloud-api.html', CLOUD_TASKS_API_URL).href}>
        {t('helpModal.integrations.documentation')}
      </OutsideLink>
    </>
  );
}

function McpPanel({ copy }: { copy: Copy }) {
  const { t } = useTranslation();
  // The address is the one value filled in. The panel does not have the user's key, so the prompt
  // cannot contain it.
  const prompt = t('helpModal.integrations.prompt', { url: CLOUD_MCP_URL });
  return (
    <>
      <Card className="flex flex-col gap-4">
        <h3 className="font-semibold text-body">{t('helpModal.integrations.cloudMcp')}</h3>
        <Address copy={copy} target="mcp-url" name="MCP" url={CLOUD_MCP_URL} />
        <Button look="plain" onClick={() => void copy.copy('agent', prompt)}>
          <CopyLabel copy={copy} target="agent">
            {t('helpModal.integrations.copyPrompt')}
          </CopyLabel>
        </Button>
      </Card>
      <Card className="flex flex-wrap items-center justify-between gap-3">
        <h3 className="font-semibold text-body">{t('helpModal.integrations.localMcp')}</h3>
        <OutsideLink href={settings.desktopDownloadUrl}>
          {t('helpModal.integrations.downloadDesktop')}
        </OutsideLink>
      </Card>
    </>
  );
}

type AddressProps = { copy: Copy; target: string; name: string; url: string };

/**
 * The visible text on the button is the same for each address, so the name goes into its
 * accessible label to tell them apart.
 */
function Address({ copy, target, name, url }: AddressProps) {
  const { t } = useTranslation();
  return (
    <div>
      <h4 className="mb-1.5 font-medium text-note">{name}</h4>
      <CopyField
        label={t('helpModal.integrations.address', { name })}
        value={url}
        buttonLabel={t('helpModal.integrations.copyAddress', { name })}
        onClick={() => void copy.copy(target, url)}
      >
        <CopyLabel copy={copy} target={target} />
      </CopyField>
    </div>
  );
}

type ScriptButtonProps = {
  copy: Copy;
  reload: () => void;
  target: string;
  /** Undefined while it loads, null if that failed. */
  script?: string | null;
};

/**
 * One button with three states. It is disabled while the script is undefined, offers to load again
 * once it is null, and copies the text when there is one. The promise from copying is not awaited,
 * because the outcome comes back through the shared feedback.
 */
function ScriptButton({ copy, reload, target, script }: ScriptButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      look="plain"
      disabled={script === undefined}
      onClick={() => (script ? void copy.copy(target, script) : reload())}
    >
      {script === null ? (
        t('helpModal.integrations.reloadScript')
      ) : (
        <CopyLabel copy={copy} target={target}>
          {t('helpModal.integrations.script')}
        </CopyLabel>
      )}
    </Button>
  );
}

/**
 * Without an address from the hook, a plain note takes the place of the link, so the user is not
 * sent to a file that cannot be had.
 */
function ShortcutFileLink({ name }: { name: string }) {
  const { t } = useTranslation();
  const address = useDownload(name);
  return address ? (
    <a href={address} download className={LINK_CLASS}>
      <SmartphoneIcon />
      {t('helpModal.integrations.shortcut')}
    </a>
  ) : (
    <span className="inline-flex min-h-11 items-center pe-2 text-muted text-note">
      {t('helpModal.integrations.shortcutMissing')}
    </span>
  );
}

/**
 * The panels are flex columns, which would stretch the link over the full width without
 * self-start.
 */
function OutsideLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className={`${LINK_CLASS} self-start`}>
      {children}
      <ExternalLinkIcon />
    </a>
  );
}

const LINK_CLASS = 'chip press min-h-11 [&_svg]:size-4';

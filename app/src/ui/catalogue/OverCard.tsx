/*
 * Draws one card from which a menu, a settings popover, a confirmation dialog, an inline
 * confirmation and toasts can be opened. The open or closed state of each lives in `OverCard`
 * itself; the buttons set it, and the callbacks handed to each overlay clear it again. The delete
 * actions remove nothing: confirming and cancelling both just close the question. Toasts are kept
 * as a list of ids, from which the drawn elements are derived at each render.
 */
import {
  CopyIcon,
  EllipsisIcon,
  PencilIcon,
  SearchIcon,
  SlidersHorizontalIcon,
  Trash2Icon,
} from 'lucide-react';
import { type MouseEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../Button';
import { Card } from '../Card';
import { CardHeader } from '../CardHeader';
import { ConfirmDialog } from '../ConfirmDialog';
import { InlineConfirm } from '../InlineConfirm';
import { ModuleHeaderButton } from '../ModuleHeaderButton';
import { Popover } from '../Popover';
import { PopoverMenu } from '../PopoverMenu';
import { Switch } from '../Switch';
import { Toast } from '../Toast';
import type { Samples } from './samples';

/**
 * Toasts are drawn in this order, whatever the order of their ids in the state. The 'undo' toast
 * is not among them, because it needs another message and an `onUndo`. So the button that shows
 * all of these replaces the list and thereby takes an open 'undo' toast away.
 */
const TOASTS = ['success', 'warning', 'error', 'info'] as const;

/** Controls that lie over the page. They have the theme of the half in which they were opened. */
export function OverCard({ texts }: { texts: Samples }) {
  const { t, i18n } = useTranslation();
  // The position is also the open flag: null means closed. Spreading null into `PopoverMenu` adds
  // no properties, so a closed menu gets neither `x` nor `y`.
  const [menu, setMenu] = useState<{ x: number; y: number } | null>(null);
  // Holds the pressed button itself, because the popover needs it as its `trigger`. Null means
  // closed.
  const [settings, setSettings] = useState<HTMLElement | null>(null);
  // Kept here and not inside the popover, whose content is unmounted on closing, so that the
  // choice is still there when it is opened again.
  const [isWrapping, setWrapping] = useState(true);
  // Shared by the danger button and the delete entry of the menu, which therefore open the same
  // dialog.
  const [asking, ask] = useState(false);
  // While true, the inline question stands in place of the bin button, and either answer brings
  // the button back.
  const [askingInline, askInline] = useState(false);
  const [toasts, setToasts] = useState<readonly string[]>([]);
  // The set drops a repeated id: showing 'undo' twice leaves one entry, and so one toast.
  const show = (toast: string) => setToasts([...new Set([...toasts, toast])]);
  // Filters the list as it is when the update is applied, so that toasts which close in quick
  // succession don't bring each other back.
  const close = (toast: string) => setToasts((shown) => shown.filter((other) => other !== toast));
  const toggleMenu = ({ currentTarget }: MouseEvent) => {
    // `currentTarget` is the button even if the press landed on the icon inside it. A button whose
    // right edge is at 800 and bottom edge at 60 gives x = 608 and y = 64.
    const { right, bottom } = currentTarget.getBoundingClientRect();
    setMenu(menu ? null : { x: right - 192, y: bottom + 4 });
  };

  // The card listens in the capture phase, so its handler runs before that of the pressed button,
  // and the root's class is settled before anything opens.
  return (
    <Card
      onClickCapture={({ currentTarget }) =>
        document.documentElement.classList.toggle('dark', Boolean(currentTarget.closest('.dark')))
      }
    >
      <CardHeader title={i18n.language === 'en' ? 'Over the page' : '浮在页面上'} quiet={false}>
        <ModuleHeaderButton title={t('common.search')}>
          <SearchIcon />
        </ModuleHeaderButton>
        <ModuleHeaderButton
          title={texts.view}
          aria-haspopup="dialog"
          onClick={({ currentTarget }) => setSettings(settings ? null : currentTarget)}
        >
          <SlidersHorizontalIcon />
        </ModuleHeaderButton>
        <ModuleHeaderButton title={texts.more} aria-haspopup="menu" onClick={toggleMenu}>
          <EllipsisIcon />
        </ModuleHeaderButton>
      </CardHeader>
      <div className="flex flex-wrap gap-2">
        <Button look="danger" onClick={() => ask(true)}>
          {texts.remove}
        </Button>
        <Button look="plain" onClick={() => show('undo')}>
          {t('common.undo')}
        </Button>
        <Button look="plain" onClick={() => setToasts(TOASTS)}>
          {t('common.all')}
        </Button>
        {askingInline ? (
          <InlineConfirm onConfirm={() => askInline(false)} onCancel={() => askInline(false)} />
        ) : (
          <ModuleHeaderButton tone="danger" title={texts.remove} onClick={() => askInline(true)}>
            <Trash2Icon />
          </ModuleHeaderButton>
        )}
      </div>

      {settings && (
        <Popover label={texts.view} trigger={settings} onClose={() => setSettings(null)}>
          <div className="px-2.5">
            <Switch checked={isWrapping} onChange={setWrapping}>
              {t('calendar.wrapTaskContent')}
            </Switch>
          </div>
        </Popover>
      )}
      <PopoverMenu
        open={menu !== null}
        {...menu}
        label={texts.more}
        onClose={() => setMenu(null)}
        items={[
          { id: 'rename', label: t('common.rename'), icon: <PencilIcon />, onSelect: () => {} },
          { id: 'copy', label: t('common.copy'), icon: <CopyIcon />, onSelect: () => {} },
          {
            id: 'delete',
            label: t('common.delete'),
            icon: <Trash2Icon />,
            danger: true,
            separatorBefore: true,
            // Only asks. The state behind the dialog is separate from `menu`, so the dialog stays
            // when the menu closes.
            onSelect: () => ask(true),
          },
        ]}
      />
      <ConfirmDialog
        isOpen={asking}
        isDanger
        title={t('pasteBoard.actions.deleteItem')}
        message={t('pasteBoard.item.deleteSelectedConfirm', { count: 3 })}
        confirmText={t('common.delete')}
        onConfirm={() => ask(false)}
        onCancel={() => ask(false)}
      />
      {toasts.includes('undo') && (
        <Toast
          message={t('pasteBoard.actions.deletedCount', { count: 3 })}
          onUndo={() => {}}
          onClose={() => close('undo')}
        />
      )}
      {TOASTS.filter((type) => toasts.includes(type)).map((type, index) => (
        <Toast
          key={type}
          type={type}
          message={texts.tasks[index] ?? texts.long}
          onClose={() => close(type)}
        />
      ))}
    </Card>
  );
}

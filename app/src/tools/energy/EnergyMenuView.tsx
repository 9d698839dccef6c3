/*
 * Shows one energy menu, either to choose actions from or to edit, and lays a random pick over it
 * on request. The parent owns the menus and `isEditing`, while this component keeps whether a pick
 * is open, which action was noted last and the two buttons that receive the focus. Chosen actions
 * pass through `act` to `onAct`, and changes to the menu go through `edit`. Steps that remove a
 * focused element first move the focus to one that stays, or render at once before they do.
 */
import { DicesIcon, Grid2x2Icon, PenIcon, SaveIcon, ZapIcon } from 'lucide-react';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useFlashId } from '../../hooks/useFlashId';
import { resolveEnergyItemColor } from '../../records/energy/energyColors';
import type { EnergyItem } from '../../records/energy/energyMenu';
import { getEnergyItemTitle } from '../../records/energy/energyTitles';
import { Button } from '../../ui/Button';
import { CardHeader } from '../../ui/CardHeader';
import { EmptyState } from '../../ui/EmptyState';
import { InlineField } from '../../ui/InlineField';
import { ModuleHeaderButton, moduleToolClass } from '../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { ScrollArea } from '../../ui/ScrollArea';
import { DeleteButton } from './blocks/DeleteButton';
import { EditableBlocks } from './blocks/EditableBlocks';
import { MenuBlocks } from './blocks/MenuBlocks';
import { MenuDots } from './MenuDots';
import { RandomPick } from './RandomPick';
import type { useEnergyMenu } from './useEnergyMenu';

type EnergyMenuViewProps = Pick<
  ModuleProps,
  'playSound' | 'isMaximized' | 'toggleMaximize' | 'titleControl'
> & {
  /**
   * The whole result of the hook, since `MenuDots` receives it too and takes the list and the
   * selection from it.
   */
  energy: ReturnType<typeof useEnergyMenu>;
  isEditing: boolean;
  setEditing: (isEditing: boolean) => void;
  /**
   * Without it, the header has no button for the bingo card.
   */
  onPlayBingo?: () => void;
  /** Returns false if the task could not be stored. */
  onAct: (title: string, isDone: boolean) => boolean;
};

export function EnergyMenuView({
  energy,
  isEditing,
  setEditing,
  onPlayBingo,
  onAct,
  playSound,
  isMaximized,
  toggleMaximize,
  titleControl,
}: EnergyMenuViewProps) {
  const { t } = useTranslation();
  const [isPicking, setPicking] = useState(false);
  const [noted, flash] = useFlashId<EnergyItem>();
  const dice = useRef<HTMLButtonElement>(null);
  const pen = useRef<HTMLButtonElement>(null);
  const { menu, edit } = energy;
  // Decides whether the title can be edited and the menu deleted. A menu of another type shows a
  // translated title instead of its own.
  const isOwn = menu.type === 'custom';
  // If the menu loses its last action during a pick, this turns false although `isPicking` is
  // still true. The overlay then goes away and the menu can be used again, so the user is not left
  // in front of an empty draw.
  const isCovered = isPicking && menu.items.length > 0;

  // The note appears only if `onAct` returned true, so an action that could not be stored is not
  // announced as noted.
  const act = (item: EnergyItem, isDone: boolean) => {
    if (onAct(getEnergyItemTitle(item, t), isDone)) flash(item);
  };
  // The dice button lies in the part that is inert during a pick, and an inert element cannot take
  // the focus. `flushSync` removes `inert` from the page before `focus` is called.
  const uncover = () => {
    flushSync(() => setPicking(false));
    dice.current?.focus();
  };
  // `find` gives undefined for an action whose category is not in the menu, so the color has to be
  // resolved from the action alone then.
  const getColor = (item: EnergyItem) =>
    resolveEnergyItemColor(
      item,
      menu.categories.find(({ id }) => id === item.category),
    );

  return (
    <>
      <div
        inert={isCovered}
        // In a narrow card, the dots for the menus move below the title to leave it enough room.
        className="flex min-h-0 grow flex-col [&>header]:shrink-0 @max-sm:[&>header]:grid-cols-[1fr_auto] @max-sm:[&>header>:nth-child(2)]:[grid-area:2/1/auto/-1]"
      >
        <CardHeader
          quiet={!isEditing}
          title={
            isEditing && isOwn ? (
              <InlineField
                key={menu.id}
                autoFocus={menu.isDraft}
                value={menu.title}
                onChange={({ target }) => edit((latest) => ({ ...latest, title: target.value }))}
                placeholder={t('neuroMenu.newMenuPlaceholder')}
                aria-label={t('neuroMenu.newMenuPlaceholder')}
              />
            ) : (
              <ModuleTitleToggle
                icon={ZapIcon}
                expanded={isMaximized}
                onToggle={toggleMaximize}
                control={titleControl}
              >
                {isOwn ? menu.title || t('neuroMenu.customMenu') : t('neuroMenu.energyMenu')}
              </ModuleTitleToggle>
            )
          }
          middle={
            <MenuDots
              {...energy}
              onAdd={() => {
                // The menu is added before editing starts, so the title field is the one of the
                // new menu. As a draft it gets `autoFocus`, and the user can type the name
                // straight away.
                energy.addMenu();
                setEditing(true);
              }}
            />
          }
        >
          {!isEditing && (
            <>
              {onPlayBingo && (
                <ModuleHeaderButton
                  className={moduleToolClass}
                  title={t('energyBingo.enter')}
                  onClick={onPlayBingo}
                >
                  <Grid2x2Icon aria-hidden />
                </ModuleHeaderButton>
              )}
              <ModuleHeaderButton
                ref={dice}
                className={moduleToolClass}
                title={t('neuroMenu.randomSelect')}
                disabled={!menu.items.length}
                onClick={() => {
                  // The button is disabled for an empty menu, so there is at least one action to
                  // draw from here.
                  playSound('click');
                  setPicking(true);
                }}
              >
                <DicesIcon aria-hidden />
              </ModuleHeaderButton>
            </>
          )}
          {isEditing && isOwn && (
            <DeleteButton
              key={menu.id}
              label={t('neuroMenu.deleteMenu')}
              onDelete={() => {
                // The delete button disappears with the edit mode, and the focus would be lost
                // with it. The pen button stays in both modes.
                pen.current?.focus();
                // Adds a half-written action, which would bring the deleted menu back.
                flushSync(() => setEditing(false));
                energy.deleteMenu();
              }}
            />
          )}
          <ModuleHeaderButton
            ref={pen}
            className={moduleToolClass}
            active={isEditing}
            data-opens={isEditing ? undefined : t('common.rename')}
            title={t(isEditing ? 'common.save' : 'common.edit')}
            onClick={() => setEditing(!isEditing)}
          >
            {isEditing ? <SaveIcon aria-hidden /> : <PenIcon aria-hidden />}
          </ModuleHeaderButton>
        </CardHeader>
        {isOwn && !isEditing && !menu.items.length ? (
          <div className="m-auto">
            <EmptyState title={t('neuroMenu.emptyState')}>
              <Button
                onClick={() => {
                  // This button goes away as soon as editing starts, so the focus moves to the pen
                  // button while both are still on the page.
                  pen.current?.focus();
                  setEditing(true);
                }}
              >
                {t('neuroMenu.addItem')}
              </Button>
            </EmptyState>
          </div>
        ) : (
          <ScrollArea
            as="ul"
            className="-mx-2 -mb-2 grid min-h-0 grow grid-cols-1 content-start gap-3 px-2 pb-2 @sm:auto-rows-[1fr] @sm:grid-cols-2 @sm:grid-rows-[1fr_1fr]"
          >
            {isEditing ? (
              <EditableBlocks key={menu.id} menu={menu} edit={edit} playSound={playSound} />
            ) : (
              <MenuBlocks menu={menu} notedId={noted?.id} onAct={act} />
            )}
          </ScrollArea>
        )}
        <p role="status" className="sr-only">
          {noted && t('neuroMenu.noted', { title: getEnergyItemTitle(noted, t) })}
        </p>
      </div>
      {isCovered && (
        <RandomPick
          items={menu.items}
          getColor={getColor}
          playSound={playSound}
          onChoose={(item) => {
            // Passes false because a drawn action is still to be done. The pick closes even if the
            // action could not be stored, and then no note appears.
            act(item, false);
            uncover();
          }}
          onClose={uncover}
        />
      )}
    </>
  );
}

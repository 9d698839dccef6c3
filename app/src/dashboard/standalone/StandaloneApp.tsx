/*
 * Renders one module, chosen by `feature`, as a page of its own: a header, the module in a card,
 * level-ups and the sync toast. Each module is a lazy component inside `ModuleBoundary`, and gets
 * its sound, title control and ready callback from here. Embedding and zen mode both remove the
 * header and let the module fill the page, but differ in what a press on the module's title does.
 * `PAGES` links the feature in the address to the id that gives the title and the boundary.
 */
import { SparklesIcon } from 'lucide-react';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useTheme } from '../../hooks/useTheme';
import { useSound } from '../../services/useSound';
import { SyncToast } from '../../sync/SyncToast';
import type { FocusTimerState } from '../../tools/timer/FocusPill';
import { Boundary } from '../../ui/Boundary';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import type { TitleControl } from '../../ui/ModuleTitleToggle';
import { LevelUps } from '../LevelUps';
import { ModuleBoundary } from '../modules/ModuleBoundary';
import { MODULE_TITLES } from '../modules/moduleTitles';
import { usePreferences } from '../usePreferences';
import { HelpButton } from './HelpButton';
import { lazyModule } from './lazyModule';
import type { Feature } from './modulePath';
import { parseCalendarViewParams } from './parseCalendarViewParams';
import { useStandaloneZen } from './useStandaloneZen';

type StandaloneAppProps = {
  feature: Feature;
  /** Whether the page is in a frame of another site, so that it needs no header. */
  embedded?: boolean;
  /** Replaces the user's own theme. */
  themeOverride?: string;
  /** What a press on the module's title does in an embedded page. */
  embedTitleControl?: TitleControl;
  /**
   * Goes to the lazy module, which calls it after its first render, and to the boundary. Pass the
   * same function on every render: the effect behind it runs again for a new one.
   */
  onReady?: () => void;
  /**
   * Handed to the focus clock only, so it is not called for other features.
   */
  onFocusState?: (state: FocusTimerState) => void;
};

/** A page with a single module. It uses the same records as the dashboard. */
export function StandaloneApp({
  feature,
  embedded = false,
  themeOverride,
  embedTitleControl,
  onReady,
  onFocusState,
}: StandaloneAppProps) {
  const { t, i18n } = useTranslation();
  // A prefix test, so `zh-CN` counts as well as `zh`. It picks the two header texts that are
  // written out below instead of coming from `t`.
  const isChinese = i18n.language.startsWith('zh');
  const { darkMode, isMuted, xpMultiplier } = usePreferences();
  // An override wins over the stored preference, also when that changes later. The board gets the
  // resulting theme as its `darkMode`.
  const theme = useTheme(themeOverride ?? darkMode);
  const playSound = useSound(isMuted);

  // The names differ: `board` has the id `pasteboard`, and `hormone-radar` has `cycle`. The width
  // is used only while the page is not bare.
  const { id, width } = PAGES[feature];
  const title = t(MODULE_TITLES[id]);
  useEffect(() => {
    document.title = `${title} · Tavrin`;
  }, [title]);

  // `zenButton` is one ref callback for two buttons: the one in the header, and the module's title
  // during zen mode. Whichever is attached after a toggle takes the focus.
  const [isZen, toggleZen, zenButton] = useStandaloneZen();
  const label = t(isZen ? 'zen.exit' : 'nav.zenMode');
  const hint = t(isZen ? 'zen.exitHint' : 'zen.toggleHint');
  // Zen mode hides the header, so the module's title is the way back.
  const ownControl = { onClick: toggleZen, expanded: isZen, label, hint };
  // The ref has to change with `isZen`. React calls a ref callback when it is attached, so a title
  // that held it all along would not get the focus on entering zen mode. An embedded page uses the
  // host's control, or none.
  const titleControl = embedded
    ? embedTitleControl
    : { ...ownControl, ref: isZen ? zenButton : undefined };
  // Decides the layout only: header, padding, width and card. `data-standalone-zen` follows it and
  // is therefore set in embedded pages too, while the modules receive `isZen` itself.
  const isBare = embedded || isZen;
  // Spread into five modules; the breath orb and the hormone radar take no sound. `lazyModule`
  // removes `onReady` from the props again and calls it when the loaded module is rendered, so the
  // loading text does not count as ready.
  const module = { playSound, titleControl, onReady };

  return (
    <div
      data-embedded={embedded || undefined}
      className={`standalone-shell flex h-dvh flex-col bg-page ${embedded ? '' : 'min-h-90'}`}
    >
      {!isBare && (
        <header className="flex items-center gap-1 border-line border-b px-4 pt-[env(safe-area-inset-top)]">
          <a href="/" className="me-auto flex min-h-12 items-center font-extrabold text-lg">
            Tavrin
          </a>
          <ModuleHeaderButton
            ref={zenButton}
            title={hint}
            aria-label={label}
            aria-pressed={isZen}
            onClick={toggleZen}
          >
            <SparklesIcon />
          </ModuleHeaderButton>
          <HelpButton />
          <nav aria-label={isChinese ? '功能导航' : 'Feature navigation'}>
            <a
              href={`/product/${feature}`}
              className="press touch-target ms-1 block rounded-control px-2 py-1 text-muted text-note hover:text-ink"
            >
              {isChinese ? '功能介绍' : 'About this feature'}
            </a>
          </nav>
        </header>
      )}
      <main
        className={`flex min-h-0 w-full grow flex-col ${isBare ? '' : `mx-auto p-2 pb-[max(0.5rem,env(safe-area-inset-bottom))] sm:p-4 ${width}`}`}
      >
        <h1 className="sr-only">{title}</h1>
        <div
          data-standalone-zen={isBare || undefined}
          className={`standalone-module min-h-0 grow *:m-0! *:h-full! *:ring-0! ${isBare ? FILLED : CARD}`}
        >
          <ModuleBoundary id={id} onReady={onReady}>
            {feature === 'brain-dump' && (
              <BrainDump
                {...module}
                isZen={isZen}
                isMaximized
                autoFocusOnMaximize={!window.__TAVRIN_EMBED_PREVIEW__}
                initialView={new URLSearchParams(location.search).get('view')}
              />
            )}
            {feature === 'calendar' && (
              <Calendar {...module} {...(embedded && parseCalendarViewParams(location.search))} />
            )}
            {feature === 'focus-clock' && (
              <FocusClock
                {...module}
                isZen={isZen}
                onZenToggle={(next) => next !== isZen && toggleZen()}
                isStandalone
                onStateChange={onFocusState}
              />
            )}
            {feature === 'breath-orb' && (
              <BreathOrb titleControl={titleControl} onReady={onReady} />
            )}
            {feature === 'energy-menu' && (
              <EnergyMenu
                {...module}
                initialMode={new URLSearchParams(location.search).get('mode')}
              />
            )}
            {feature === 'hormone-radar' && (
              <HormoneRadar titleControl={titleControl} onReady={onReady} />
            )}
            {feature === 'board' && <Board {...module} darkMode={theme} />}
          </ModuleBoundary>
        </div>
      </main>
      <Boundary>
        <LevelUps xpMultiplier={xpMultiplier} playSound={playSound} />
      </Boundary>
      <SyncToast />
    </div>
  );
}

/**
 * Read during rendering, so it has to be set before the brain dump first renders. When true, it
 * turns `autoFocusOnMaximize` off.
 */
declare global {
  interface Window {
    /** Set by pages that only show a preview of an embedded module. */
    __TAVRIN_EMBED_PREVIEW__?: boolean;
  }
}

/**
 * Needs an entry for every `Feature`, because the component looks up its page without a fallback.
 * An empty width lets the calendar use the whole page.
 */
const PAGES = {
  'brain-dump': { id: 'brainDump', width: 'max-w-5xl' },
  calendar: { id: 'calendar', width: '' },
  board: { id: 'pasteboard', width: 'max-w-7xl' },
  'energy-menu': { id: 'neuroMenu', width: 'max-w-5xl' },
  'breath-orb': { id: 'breath', width: 'max-w-2xl' },
  'hormone-radar': { id: 'cycle', width: 'max-w-2xl' },
  'focus-clock': { id: 'timer', width: 'max-w-2xl' },
} as const;

/** Classes that give each module the same look here: a card on the page, or all of the page. */
const CARD = '*:rounded-card! *:border! *:border-line! *:shadow-card!';
/**
 * Both sets style the wrapper's direct child, whatever element the module renders, and the `!`
 * lets them win over its own classes. Keep the names whole, since Tailwind finds them by scanning
 * the source text.
 */
const FILLED = '*:rounded-none! *:border-0! *:shadow-none!';

/**
 * These are created once, outside the component: a new lazy component on each render would remount
 * the module and lose its state. Each import sits in a function, so a page need not load the other
 * modules.
 */
const BrainDump = lazyModule(() => import('../widget/BrainDumpWidget'), 'standalone-brain-dump');
const FocusClock = lazyModule(() => import('../widget/FocusWidget'), 'standalone-focus-clock');
const BreathOrb = lazyModule(() => import('../modules/BreathCard'), 'standalone-breath-orb');
const HormoneRadar = lazyModule(() => import('../modules/CycleCard'), 'standalone-hormone-radar');
const Board = lazyModule(() => import('../widget/BoardWidget'), 'standalone-board');
const Calendar = lazyModule(() => import('../widget/CalendarWidget'), 'standalone-calendar');
/**
 * Loads a wrapper instead of the menu itself, because the wrapper supplies the task actions.
 */
const EnergyMenu = lazyModule(() => import('./EnergyMenuPage'), 'standalone-energy-menu');

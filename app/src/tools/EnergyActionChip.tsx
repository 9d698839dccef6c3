import {
  BedIcon,
  BookOpenIcon,
  CheckCircle2Icon,
  CoffeeIcon,
  DicesIcon,
  DropletsIcon,
  DumbbellIcon,
  FlameIcon,
  Flower2Icon,
  Gamepad2Icon,
  HeartIcon,
  LaughIcon,
  LeafIcon,
  type LucideIcon,
  MusicIcon,
  SmileIcon,
  SnowflakeIcon,
  SofaIcon,
  StarIcon,
  SunMediumIcon,
  UsersIcon,
  WindIcon,
  ZapIcon,
} from 'lucide-react';

/** The icons by the names that stored actions use, in the order in which the editor offers them. */
export const ENERGY_ACTION_ICONS: ReadonlyMap<string, LucideIcon> = new Map([
  ['Zap', ZapIcon],
  ['Bed', BedIcon],
  ['Music', MusicIcon],
  ['Coffee', CoffeeIcon],
  ['Heart', HeartIcon],
  ['Star', StarIcon],
  ['Dices', DicesIcon],
  ['Dumbbell', DumbbellIcon],
  ['BookOpen', BookOpenIcon],
  ['Gamepad2', Gamepad2Icon],
  ['Sofa', SofaIcon],
  ['Droplets', DropletsIcon],
  ['Wind', WindIcon],
  ['Smile', SmileIcon],
  ['Flame', FlameIcon],
  ['Snowflake', SnowflakeIcon],
  ['SunMedium', SunMediumIcon],
  ['Users', UsersIcon],
  ['Leaf', LeafIcon],
  ['Flower2', Flower2Icon],
  ['CheckCircle2', CheckCircle2Icon],
  ['Laugh', LaughIcon],
]);

/** The class of a chip that holds an `EnergyActionOutline`, which shows while the chip is hovered. */
export const energyActionGroupClass = 'relative group/energy-action';
export const energyActionChipClass =
  'max-w-full min-w-0 px-3 py-1.5 rounded-lg flex items-center gap-1.5';

type EnergyActionLabelProps = { icon?: string; title: string };

export function EnergyActionLabel({ icon = '', title }: EnergyActionLabelProps) {
  const ActionIcon = ENERGY_ACTION_ICONS.get(icon) ?? StarIcon;
  return (
    <>
      <ActionIcon aria-hidden className="size-3.5 shrink-0" />
      <span className="min-w-0 truncate font-bold text-xs">{title}</span>
    </>
  );
}

/** An outline in the text colour of the chip. `color` holds all classes of the chip's colour. */
export function EnergyActionOutline({ color = '' }: { color?: string }) {
  const textColor = color.split(/\s+/).filter((name) => /^(dark:)?text-/.test(name));
  return (
    <span
      aria-hidden
      className={`pointer-events-none absolute inset-0 rounded-[inherit] border border-current opacity-0 transition-opacity group-hover/energy-action:opacity-30 ${
        textColor.join(' ') || 'text-slate-400 dark:text-slate-500'
      }`}
    />
  );
}

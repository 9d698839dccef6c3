/*
 * Shows the controls for choosing, with state that lives only in this card. The segmented control
 * and the tabs share one value, so a choice in either moves the other and changes the text of the
 * panel. The select has no value from here and keeps its own choice. The last switch and the last
 * checkbox are disabled to show that look.
 */
import { BookOpenIcon, CoffeeIcon, MusicIcon } from 'lucide-react';
import { useState } from 'react';
import { Card } from '../Card';
import { CardHeader } from '../CardHeader';
import { Checkbox } from '../Checkbox';
import { Chip } from '../Chip';
import { SegmentedControl } from '../SegmentedControl';
import { SelectField } from '../SelectField';
import { Switch } from '../Switch';
import { Tabs } from '../Tabs';
import type { Samples } from './samples';

/**
 * Matched to `texts.snacks` by index. `look` is also the React key, so no two entries may have the
 * same classes.
 */
const SNACKS = [
  {
    Icon: CoffeeIcon,
    look: 'bg-yellow-100 text-yellow-900 dark:bg-yellow-900/30 dark:text-yellow-200',
  },
  {
    Icon: BookOpenIcon,
    look: 'bg-green-100 text-green-900 dark:bg-green-900/30 dark:text-green-200',
  },
  { Icon: MusicIcon, look: 'bg-rose-100 text-rose-900 dark:bg-rose-900/30 dark:text-rose-200' },
];

export function ChooseCard({ texts }: { texts: Samples }) {
  // Holds the index of a view as text, since both controls take string values. An index still fits
  // when the language changes: `1` means the second label in either one, and the panel turns it
  // back into a number to find it.
  const [view, setView] = useState('0');
  const [sounds, setSounds] = useState(true);
  // A press inverts one mark by `!==` and keeps the rest: pressing index 1 turns true, false,
  // false into true, true, false. Index 2 is disabled and stays false.
  const [bought, setBought] = useState([true, false, false]);
  // The panel builds its ids by the same rule as `Tabs`: with the prefix `view` and the value `1`,
  // the tab is `view-1` and the panel `view-1-panel`. A change of the prefix must be made in both
  // places, or the tab and its panel lose each other.
  return (
    <Card>
      <CardHeader title={texts.choose} quiet={false}>
        <SegmentedControl
          label={texts.view}
          value={view}
          onChange={setView}
          options={texts.views.map((label, index) => ({ value: `${index}`, label }))}
        />
      </CardHeader>
      <div className="grid gap-x-10 gap-y-6 @md:grid-cols-2">
        <ul>
          {texts.shopping.map((thing, index) => (
            <li key={thing}>
              <label className="flex cursor-pointer items-center gap-1.5 has-checked:text-muted has-checked:line-through">
                <Checkbox
                  checked={bought[index]}
                  disabled={index === 2}
                  onChange={() => setBought(bought.map((mark, at) => (at === index) !== mark))}
                />
                {thing}
              </label>
            </li>
          ))}
        </ul>
        <div>
          <Switch checked={sounds} onChange={setSounds} hint={texts.soundsHint}>
            {texts.sounds}
          </Switch>
          <Switch checked={false} onChange={() => {}} disabled>
            {texts.confetti}
          </Switch>
          <Tabs
            id="view"
            label={texts.view}
            value={view}
            onChange={setView}
            tabs={texts.views.map((label, index) => ({ value: `${index}`, label }))}
          />
          <p role="tabpanel" id={`view-${view}-panel`} aria-labelledby={`view-${view}`}>
            {texts.views[Number(view)]}
          </p>
          <SelectField label={texts.view} className="mt-3">
            {texts.views.map((view) => (
              <option key={view}>{view}</option>
            ))}
          </SelectField>
        </div>
      </div>
      <div className="mt-5 flex flex-wrap gap-2">
        {SNACKS.map(({ Icon, look }, index) => (
          <Chip key={look} className={look}>
            <Icon />
            {texts.snacks[index]}
          </Chip>
        ))}
      </div>
    </Card>
  );
}

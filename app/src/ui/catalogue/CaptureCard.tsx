/*
 * Fills a card with sample tasks and input fields so that their looks can be seen and tried. All
 * state is local and starts afresh on each mount: archiving, clearing and sending have no effect
 * beyond the card. The tasks and wording come from `texts`, while colours and marks are matched to
 * them by position.
 */
import {
  ArchiveIcon,
  ArrowUpIcon,
  BrainIcon,
  CalendarIcon,
  CornerDownRightIcon,
  EllipsisIcon,
  PlusIcon,
  Trash2Icon,
} from 'lucide-react';
import { useState } from 'react';
import { Badge } from '../Badge';
import { Card, maximizedCardClass } from '../Card';
import { CardHeader } from '../CardHeader';
import { Checkbox } from '../Checkbox';
import { ComposerInput } from '../ComposerInput';
import { ModuleCollapseButton } from '../ModuleCollapseButton';
import { ModuleHeaderButton } from '../ModuleHeaderButton';
import { ModuleTitleToggle } from '../ModuleTitleToggle';
import type { Samples } from './samples';

/**
 * Matched to `texts.tasks` by index, so the list needs as many entries as there are tasks. The
 * same holds for the starting marks in `done`.
 */
const NOTES = [
  'bg-yellow-100 text-yellow-900 dark:bg-yellow-900/30 dark:text-yellow-200',
  'bg-green-50 text-green-900 dark:bg-green-900/30 dark:text-green-200',
  'bg-purple-100 text-purple-900 dark:bg-purple-900/30 dark:text-purple-200',
];

export function CaptureCard({ texts }: { texts: Samples }) {
  // Switches the card to its maximized class and tells the title toggle that it is expanded.
  const [large, setLarge] = useState(false);
  // The first press on the clear button only changes its title and look to ask for confirmation. A
  // second press or the loss of focus turns it back, and the tasks stay as they are.
  const [sure, setSure] = useState(false);
  // The second task starts as done, so both looks are visible without a press.
  const [done, setDone] = useState([false, true, false]);
  // Starts empty to show the placeholder and the disabled send button.
  const [draft, setDraft] = useState('');
  // The sample text is read only on the first render. When `texts` changes to another language
  // later, the field keeps what it holds.
  const [long, setLong] = useState(texts.draft);
  // Submitting just empties the field. Its button is disabled while the trimmed text is empty, so
  // spaces alone do not enable it.
  const [step, setStep] = useState('');
  // Comparing with `!==` inverts the mark at `at` and keeps the others. For `flip(0)` on false,
  // true, false, the first gives true !== false, so true, and the second gives false !== true, so
  // it stays true. The result is a new array, which React needs to notice the change.
  const flip = (at: number) => setDone(done.map((mark, index) => (index === at) !== mark));

  // Some parts depend on the position of a task: the first carries the date badge and the third a
  // collapse button that does nothing when pressed. Each task text is also the React key, so the
  // texts within one language must differ.
  return (
    <Card className={large ? maximizedCardClass : ''}>
      <CardHeader
        quiet={false}
        title={
          <ModuleTitleToggle icon={BrainIcon} expanded={large} onToggle={() => setLarge(!large)}>
            {texts.brainDump}
          </ModuleTitleToggle>
        }
      >
        <ModuleHeaderButton title={texts.archive} active aria-pressed={true}>
          <ArchiveIcon />
        </ModuleHeaderButton>
        <ModuleHeaderButton
          title={sure ? texts.clearSure : texts.clear}
          tone="danger"
          confirming={sure}
          onClick={() => setSure(!sure)}
          onBlur={() => setSure(false)}
        >
          <Trash2Icon />
        </ModuleHeaderButton>
        <ModuleHeaderButton title={texts.more}>
          <EllipsisIcon />
        </ModuleHeaderButton>
      </CardHeader>

      <ul className="mb-6 flex flex-col gap-2.5">
        {texts.tasks.map((task, index) => (
          <li
            key={task}
            className={`hover-area flex items-start gap-3 rounded-note px-4 py-3.5 ${NOTES[index]} ${done[index] ? 'opacity-85 grayscale-50' : ''}`}
          >
            <Checkbox
              variant="brainDump"
              checked={done[index]}
              onChange={() => flip(index)}
              ariaLabel={task}
            />
            <span className={`min-w-0 flex-1 ${done[index] ? 'line-through' : ''}`}>
              {index === 0 && (
                <Badge tone="note" className="me-2">
                  <CalendarIcon />
                  {texts.today}
                </Badge>
              )}
              {task}
            </span>
            {index === 2 && <ModuleCollapseButton onCollapse={() => {}} />}
          </li>
        ))}
      </ul>

      <div className="flex flex-col gap-3">
        <ComposerInput
          value={step}
          onChange={(event) => setStep(event.target.value)}
          onSubmit={() => setStep('')}
          placeholder={texts.step}
          formClassName="border-transparent bg-transparent ps-2"
          icon={<CornerDownRightIcon className="size-4 text-muted" />}
          iconWrapperClassName="self-center"
          button={<PlusIcon className="size-4" />}
          buttonProps={{ title: texts.add }}
          buttonDisabled={!step.trim()}
        />
        {[
          { value: draft, set: setDraft },
          { value: long, set: setLong },
        ].map(({ value, set }, index) => (
          <ComposerInput
            // biome-ignore lint/suspicious/noArrayIndexKey: the order of the two fields never changes.
            key={index}
            multiline
            value={value}
            onChange={(event) => set(event.target.value)}
            onSubmit={() => set('')}
            placeholder={texts.thought}
            button={<ArrowUpIcon className="size-4" />}
            buttonProps={{ title: texts.send }}
            buttonDisabled={!value.trim()}
          />
        ))}
      </div>
    </Card>
  );
}

import { Text } from '../../texts';

const text = (name: string) => `brain_dump_page.mockup.${name}`;

/** A task list to try out. What is typed here waits in the field of the real one. */
export function BrainDumpSample() {
  return (
    <div className="shot sample">
      <Text as="strong" k={text('title')} />
      <ul id="sample-tasks">
        <li>
          <Text as="small" k={text('task1_date')} /> <Text k={text('task1')} />
        </li>
        {['task2', 'task3', 'task4'].map((task) => (
          <Text as="li" key={task} k={text(task)} />
        ))}
      </ul>
      <form id="sample-form">
        <Text
          as="input"
          name="task"
          autoComplete="off"
          attr="placeholder"
          k="brain_dump_page.hero.input_placeholder"
        />
        <Text as="button" attr="aria-label" k="brain_dump_page.hero.hint">
          ↑
        </Text>
      </form>
    </div>
  );
}

import { startDesktop } from '../../app/shell/runtime/startDesktop';

/** Starts the application in its own process and adds these tasks, before the test kills it. */
export default async function think([folder = '', ...thoughts]: string[]) {
  const { shell } = await startDesktop({ folder, pages: '.cache/tests' });
  for (const text of thoughts) await shell.sendCommandToMainWindow({ type: 'add-task', text });
  console.log('All are added');
}

import { startDesktop } from '../../app/shell/runtime/startDesktop';

/** The application in a process of its own, which a test can kill after these thoughts. */
export default async function think([folder = '', ...thoughts]: string[]) {
  const { shell } = await startDesktop({ folder, pages: '.cache/tests' });
  for (const text of thoughts) await shell.sendCommandToMainWindow({ type: 'add-task', text });
  console.log('All are added');
}

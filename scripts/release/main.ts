/*
 * Reads the words after the release command and hands them to the one maker that fits, for a key,
 * a repair or an installer. No words print the help, and words that fit nothing throw it.
 */
import { makeInstallerRelease } from './makeInstallerRelease';
import { makeRepair } from './makeRepair';
import { createReleaseKey } from './signing';

const HELP = `
Makes what installed applications look for. Upload the folder to the address that they were built for.

  npm run release key KEY
      writes a new key to the file KEY and shows its public half, which builds carry
  npm run release repair KEY FOLDER NEW.app OLD.app …
      leads those who have one of the old applications to the new one of the same version
  npm run release installer KEY FOLDER win32-x64|darwin-x64 FILE
      offers a new version with its installer, or with its archive for macOS`;

/** The platforms for which installed applications look for updates. */
const KINDS = ['win32-x64', 'darwin-x64'];

export default function release(words: string[]) {
  // The fourth word is the new application for a repair, but the platform for an installer.
  const [command, keyFile = '', folder = '', what = '', ...files] = words;
  const [file = ''] = files;
  // Refuses a leading dash and a third word, so neither key --help nor key my key.pem creates a
  // file.
  if (command === 'key' && /^[^-]/.test(keyFile) && words.length === 2) {
    console.log(createReleaseKey(keyFile));
  } else if (command === 'repair' && file) {
    makeRepair({ bundle: what, from: files, folder, keyFile });
  } else if (command === 'installer' && KINDS.includes(what) && files.length === 1) {
    makeInstallerRelease({ kind: what, file, folder, keyFile });
  } else if (words.length) {
    throw new Error(`This is not understood: ${words.join(' ')}\n${HELP}`);
  } else {
    console.log(HELP);
  }
}

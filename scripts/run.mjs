import { installChromium, installPackages } from './setup.mjs';

installPackages();
installChromium();

// Node.js can't run these TypeScript files by itself, and the build tool is installed anyway.
const { runnerImport } = await import('vite');
const [file = '', ...words] = process.argv.slice(2);
const { module } = await runnerImport(`./${file}`);
await module.default(words);

import { installChromium, installPackages } from './setup.mjs';

installPackages();
installChromium();

// Node.js does not read TypeScript by itself, and the build tool is there anyway.
const { runnerImport } = await import('vite');
const [file = '', ...words] = process.argv.slice(2);
const { module } = await runnerImport(`./${file}`);
await module.default(words);

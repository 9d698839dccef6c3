/*
 * Installs the packages, then runs the TypeScript release program with the command's arguments.
 */
import { installPackages } from './setup.mjs';

installPackages();

const { runnerImport } = await import('vite');
const { module } = await runnerImport('./scripts/release/main.ts');
try {
  module.default(process.argv.slice(2));
} catch (error) {
  console.error(/** @type {Error} */ (error).message);
  process.exit(1);
}

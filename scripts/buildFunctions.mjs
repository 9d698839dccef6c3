import { buildProgram } from './build/buildProgram.mjs';

// The backend's servers can't resolve the pages' imports, so the function is built as a single file.
const FOLDER = 'app/supabase/functions/tasks-api';
await buildProgram(`${FOLDER}/index.ts`, `${FOLDER}/dist/index.js`, {
  target: 'es2022',
  ssr: { target: 'webworker' },
  output: { banner: '// @ts-nocheck' },
});

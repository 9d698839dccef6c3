import { build } from 'vite';

// The backend's servers resolve no imports as the pages write them, so the function goes there as one file.
await build({
  configFile: false,
  logLevel: 'warn',
  ssr: { noExternal: true, target: 'webworker' },
  build: {
    outDir: 'app/supabase/functions/tasks-api/dist',
    emptyOutDir: true,
    minify: false,
    target: 'es2022',
    ssr: 'app/supabase/functions/tasks-api/index.ts',
    rolldownOptions: { output: { entryFileNames: 'index.js', banner: '// @ts-nocheck' } },
  },
});

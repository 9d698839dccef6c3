import { build } from 'vite';

// The backend's servers can't resolve the pages' imports, so the function is built as a single file.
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

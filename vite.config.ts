import { readFileSync } from 'node:fs';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { standIns } from './dev/standIns.ts';

export default defineConfig(({ mode }) => ({
  root: 'app',
  envDir: '..',
  plugins: [react(), tailwindcss(), themeBeforePaint(), mode !== 'production' && standIns()],
}));

function themeBeforePaint(): Plugin {
  const script = new URL('./app/src/storage/themeBeforePaint.js', import.meta.url);
  return {
    name: 'tavrin-theme-before-paint',
    transformIndexHtml: () => [
      { tag: 'script', children: readFileSync(script, 'utf8'), injectTo: 'head-prepend' },
    ],
  };
}

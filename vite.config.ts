import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { standIns } from './dev/standIns.ts';

export default defineConfig(({ mode }) => ({
  root: 'app',
  envDir: '..',
  plugins: [react(), tailwindcss(), mode !== 'production' && standIns()],
}));

import { defineConfig } from 'vitest/config';
import { runtimeModules } from './test/support/modulePlugin.ts';

export default defineConfig({
  plugins: [runtimeModules()],
  test: {
    include: ['test/**/*.test.ts'],
    setupFiles: ['test/support/setup.ts'],
    restoreMocks: true,
    testTimeout: 10_000,
  },
});

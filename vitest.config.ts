import { defineConfig } from 'vitest/config';
import { runtimeModules } from './test/support/modulePlugin.ts';

export default defineConfig({
  plugins: [runtimeModules()],
  test: {
    include: ['test/**/*.test.ts'],
    globalSetup: 'test/support/buildsFolder.ts',
    setupFiles: ['test/support/setup.ts'],
    // files share a thread, where jsdom and compiled sources stay; setup.ts gives each a new start
    pool: 'threads',
    isolate: false,
    restoreMocks: true,
    // long enough for a busy machine
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
});

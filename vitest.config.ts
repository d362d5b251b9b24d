import { defineConfig } from 'vitest/config';
import { runtimeModules } from './test/support/modulePlugin.ts';
import { SteadinessFirst } from './test/support/SteadinessFirst.ts';

export default defineConfig({
  plugins: [runtimeModules()],
  test: {
    include: ['test/**/*.test.ts'],
    globalSetup: 'test/support/buildsFolder.ts',
    setupFiles: ['test/support/setup.ts'],
    // files share a thread, where jsdom and compiled sources stay; setup.ts gives each a new start
    pool: 'threads',
    isolate: false,
    sequence: { sequencer: SteadinessFirst },
    restoreMocks: true,
    // a guard against tests that hang, not against a slow machine: no test has a limit of its own
    testTimeout: 600_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 120_000, interval: 20 } },
  },
});

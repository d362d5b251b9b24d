import { defineConfig } from 'vitest/config';

// Nothing here waits for a fixed time, so the limits can be long enough for a busy machine.
export default defineConfig({
  test: {
    include: ['test/browser/*.browser.ts'],
    globalSetup: 'test/browser/globalSetup.ts',
    fileParallelism: false,
    testTimeout: 240_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 60_000, interval: 100 } },
  },
});

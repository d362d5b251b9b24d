import { join } from 'node:path';
import { onTestFinished, vi } from 'vitest';
import { NativeApp } from '../../tools/NativeApp.ts';
import { type PlatformName, startBuilt } from '../../tools/startBuilt.ts';

const files = { 'https://files.example/': join(import.meta.dirname, '../../examples') };

/** What runs on this engine: each platform is tested on its own, and engines.test.ts compares all four. */
export const PLATFORMS: PlatformName[] = [
  process.env.ENGINE === 'JavaScriptCore' ? 'ios' : 'android',
];

/**
 * The built runtime for one test, with the examples at "https://files.example/" and, unless it is to be
 * real, a time that stands still. Its warnings and errors are caught in `logged`.
 */
export async function startApp(
  dist: string,
  name: PlatformName,
  time: 'controlled' | 'real' = 'controlled',
) {
  const logged: string[] = [];
  for (const level of ['warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((...texts) => void logged.push(texts.join(' ')));
  }

  const app = new NativeApp(startBuilt(dist, name, { files, time }));
  onTestFinished(() => app.platform.close());
  await app.platform.flush();
  return { app, logged };
}

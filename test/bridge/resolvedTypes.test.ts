/*
 * Holds the type declarations in the build against what the app really returns. Every specimen is
 * resolved by one watched app, and the manifests go as literals into a TypeScript file in a
 * temporary folder, beside a copy of the declarations. The compiler then checks that file in
 * strict mode. As the manifests stand there as literals, a property that the types do not know is
 * an error too.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { allSpecimens } from '../../tools/steady/specimens.ts';
import { WatchedApp } from '../../tools/steady/WatchedApp.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const compiler = join(import.meta.dirname, '../../node_modules/typescript/bin/tsc');

it('the types for apps know all that resolved cards of every type hold', async () => {
  const app = new WatchedApp(dist, 'android');
  onTestFinished(() => app.close());
  await app.platform.flush();
  const cards = [];
  for (const specimen of allSpecimens()) {
    await app.call('refreshCard', specimen.name, app.serve(specimen));
    cards.push(JSON.stringify(app.manifestOf(specimen.name), null, 1));
  }

  const folder = mkdtempSync(join(tmpdir(), 'cards-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  cpSync(join(dist, 'types/resolvedCard.d.ts'), join(folder, 'resolvedCard.d.ts'));
  writeFileSync(
    join(folder, 'cards.ts'),
    `import type { ResolvedManifest } from './resolvedCard';
export const cards: ResolvedManifest[] = [${cards.join(',\n')}];`,
  );
  const options = ['--noEmit', '--strict', '--module', 'esnext', '--moduleResolution', 'bundler'];
  const { status, stdout } = spawnSync(
    process.execPath,
    [compiler, ...options, join(folder, 'cards.ts')],
    {
      cwd: folder,
      encoding: 'utf8',
    },
  );
  // The compiler prints its findings to stdout, so a mismatch is spelt out in the failure.
  expect([status, stdout]).toEqual([0, '']);
});

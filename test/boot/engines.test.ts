/*
 * Checks the built files against what differs between engines and between users of the build. The
 * examples are answered in separate processes on two engines and two platforms, and the results
 * compared; the scripts are searched for syntax and functions that are too new; and the delivered
 * types are compiled in an empty folder. The commands all go through one helper, which hands back
 * what they print.
 */
import { execFile } from 'node:child_process';
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';
import { useBuild } from '../support/built.ts';

const root = join(import.meta.dirname, '../..');
const dist = useBuild();

/** Left to itself Bun reads dates as V8 does, which the engine of a phone doesn't. */
const env = { ...process.env, BUN_JSC_useV8DateParser: '0' };

/**
 * Rejects when the command fails or exits with another code than 0. The raised buffer limit is
 * needed because the answers to all examples come back as one text.
 */
async function run(command: string, ...args: string[]): Promise<string> {
  return (await promisify(execFile)(command, args, { cwd: root, env, maxBuffer: 1e8 })).stdout;
}

it('answers every example alike on both platforms and both engines', async () => {
  const node = [process.execPath, '--import', './tools/typescript.mjs'];
  const bun = [join(root, 'node_modules/.bin/bun')];
  // The four runs go on at once, but Promise.all keeps their order: both platforms on Node, then
  // both on Bun. The list of engines below relies on that.
  const runs = await Promise.all(
    [node, bun].flatMap(([command, ...options]) =>
      ['android', 'ios'].map(async (platform) =>
        JSON.parse(await run(command, ...options, 'tools/exampleAnswers.ts', dist, platform)),
      ),
    ),
  );
  const [{ answers }] = runs;

  expect(runs.map(({ engine }) => engine)).toEqual([
    'V8',
    'V8',
    'JavaScriptCore',
    'JavaScriptCore',
  ]);
  // Being alike is not enough, since all runs could give the same message in place of a chart.
  for (const example of readdirSync(join(root, 'examples'))) {
    expect(answers[example]['kaw.card'].content.message, example).toBeUndefined();
  }
  expect(answers['column dark']).toContain('v-datapoint');
  for (const other of runs.slice(1)) {
    expect(other.answers).toEqual(answers);
  }
});

it('has nothing in its built files that the oldest engines lack', () => {
  const scripts = readdirSync(dist, { recursive: true, encoding: 'utf8' }).filter((path) =>
    /^(runtime|boot\/.*|.*\/(library-preload|\w+Worker|bundle\.esm))\.js$/.test(path),
  );
  // the build can lower the first alone, and the compiler sees nothing of the outside packages
  const tooNew = [
    /\bstatic\s*\{/,
    // outside packages have texts that quote these signs
    /\(\?<[=!](?!['"])/,
    /RegExp\("(?:[^"\\]|\\.)*","[a-z]*v[a-z]*"\)/,
    /\b(?:(?:Object|Map)\.groupBy|Promise\.(?:try|withResolvers)|Array\.fromAsync|RegExp\.escape)\(/,
    /\.(?:(?:is|to)WellFormed|isSubsetOf|isDisjointFrom|symmetricDifference)\(/,
  ];

  expect(scripts).toContain('runtime.js');
  for (const path of scripts) {
    const text = readFileSync(join(dist, path), 'utf8');
    // A search without a hit gives -1, whereas 0 is a real place at the very start of the file.
    const places = tooNew.map((pattern) => text.search(pattern)).filter((index) => index >= 0);
    expect(
      places.map((index) => text.slice(index, index + 80)),
      path,
    ).toEqual([]);
  }
});

it('comes with types of the bridge that stand alone', async () => {
  const app = `
    import type { NativeEvents, Operations } from './types/bridge';
    import './types/nativeHost';
    declare const runtime: Operations;
    declare const image: NativeEvents['updatedSVG'];
    runtime.generateSvg(image.cardId, 600, 400, 'dark', 'key');
    Integration.sendEvent('name', null);
    // @ts-expect-error a size is a number
    runtime.generateSvg('id', '600', 400, 'dark', 'key');`;
  // Without ambient type packages and browser types, the delivered files have to declare what they
  // use themselves.
  const compilerOptions = { strict: true, noEmit: true, types: [], lib: ['ES2022'] };

  const folder = mkdtempSync(join(tmpdir(), 'app-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));

  cpSync(join(dist, 'types'), join(folder, 'types'), { recursive: true });
  writeFileSync(join(folder, 'app.ts'), app);
  writeFileSync(
    join(folder, 'tsconfig.json'),
    JSON.stringify({ compilerOptions, files: ['app.ts'] }),
  );
  // The compiler prints nothing when all is well. It would also complain if the size given as a
  // string were accepted, as the expected error would then be absent.
  await expect(run(join(root, 'node_modules/.bin/tsc'), '-p', folder)).resolves.toBe('');
});

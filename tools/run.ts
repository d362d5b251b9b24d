/**
 * Runs cards on the built runtime and the native app's stand-in.
 * `npm start` runs those in examples/, and writes what the app receives to files. It takes, behind "--":
 * - manifest files or URLs, to run those instead, and to print what the app receives; their requests go
 *   out over HTTP;
 * - `--platform ios`, to run as on iOS;
 * - `--size 800x500` and `--scheme dark` for the images of analytical cards, and `--to <folder>`
 *   for where files are written;
 * - `--log`, to see all that the runtime logs, with stacks;
 * - `--runtime <folder>`, to run another build than that in dist/.
 *
 * A card that fails is named in one line, and the run ends with the status 1.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join, relative, resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { NativeApp } from './NativeApp.ts';
import { type CardSource, findExamples, toSource } from './run/cardSources.ts';
import { oneOf, toSize } from './run/options.ts';
import { RuntimeLog } from './run/RuntimeLog.ts';
import { startBuilt } from './startBuilt.ts';
import { svgToPng } from './svgToPng.ts';

/** For a server that is slow, or asks for another try later. */
const PATIENCE = 60_000;

const root = join(import.meta.dirname, '..');

try {
  await run(readOptions());
} catch (error) {
  fail(error);
}

type Options = ReturnType<typeof readOptions>;

function readOptions() {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      platform: { type: 'string', default: 'android' },
      size: { type: 'string', default: '600x400' },
      scheme: { type: 'string', default: 'light' },
      log: { type: 'boolean', default: false },
      runtime: { type: 'string', default: join(root, 'dist') },
      to: { type: 'string', default: join(root, 'images') },
    },
  });

  return {
    sources: positionals.length > 0 ? positionals.map(toSource) : findExamples(),
    /** Examples answer for their services themselves, and are many. */
    areExamples: positionals.length === 0,
    platform: oneOf('--platform', values.platform, ['android', 'ios']),
    scheme: oneOf('--scheme', values.scheme, ['light', 'dark']),
    size: toSize(values.size),
    folder: resolve(process.env.INIT_CWD ?? '.', values.to),
    runtime: resolve(process.env.INIT_CWD ?? '.', values.runtime),
    showsLog: values.log,
  };
}

async function run(options: Options): Promise<void> {
  const { sources, areExamples, runtime, platform, showsLog } = options;
  const files = Object.assign({}, ...sources.map((source) => source.files));
  const log = new RuntimeLog(showsLog);
  const app = new NativeApp(
    startBuilt(runtime, platform, { files, http: !areExamples, console: log.console }),
  );

  for (const source of sources) {
    try {
      await showCard(app, source, options);
      log.printHeadlines();
    } catch (error) {
      log.clear();
      fail(error, `${source.id}: `);
    }
  }
  app.platform.close();
}

async function showCard(app: NativeApp, { id, url }: CardSource, options: Options): Promise<void> {
  await app.call('refreshCard', id, url);
  const manifest = await waitFor(() => app.manifestOf(id));
  const { type, content } = manifest['kaw.card'];
  const failure = content?.message?.type === 'error' && content.message;
  const text = JSON.stringify(manifest, null, 2);
  const files = options.areExamples ? [writeOut(`${id}.json`, text, options)] : [];
  if (!options.areExamples) {
    console.log(text);
  }

  if (failure) {
    const { title, description, details } = failure;
    throw new Error([title, details || description].filter(Boolean).join(': '));
  }
  if (type === 'Analytical' && !content?.message) {
    files.push(...(await writeImage(app, id, options)));
  }
  // that goes to the other stream, so that the manifest can be piped on
  console.error(`${id}: ${files.join(', ') || 'done'}`);
}

/** Answers the files. */
async function writeImage(app: NativeApp, id: string, options: Options): Promise<string[]> {
  const { size, scheme } = options;
  await app.call('generateSvg', id, ...size, scheme, id, {});
  const answer = await waitFor(() =>
    [...app.received('updatedSVG'), ...app.received('errorSVG')].find(({ key }) => key === id),
  );
  if ('message' in answer) {
    throw new Error(answer.message);
  }

  return [
    writeOut(`${id}-${scheme}.svg`, answer.svg, options),
    writeOut(`${id}-${scheme}.png`, svgToPng(answer.svg), options),
  ];
}

/** Answers the path as somebody at the terminal can use it. */
function writeOut(name: string, content: string | Uint8Array, { folder }: Options): string {
  const file = join(folder, name);
  mkdirSync(folder, { recursive: true });
  writeFileSync(file, content);
  return relative(process.env.INIT_CWD ?? '.', file);
}

async function waitFor<Answer>(find: () => Answer | undefined): Promise<Answer> {
  const end = Date.now() + PATIENCE;
  let answer = find();

  while (answer === undefined) {
    if (Date.now() > end) {
      throw new Error(`no answer within ${PATIENCE / 1000} seconds`);
    }
    await sleep(20);
    answer = find();
  }
  return answer;
}

function fail(error: unknown, prefix = ''): void {
  console.error(prefix + (error as Error).message.replace(/\s+/g, ' '));
  process.exitCode = 1;
}

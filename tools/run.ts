/**
 * Runs cards on the built runtime and the native app's stand-in.
 * `npm start` runs those in examples/, and writes what the app receives to files. It takes, behind "--":
 * - manifest files or URLs, to run those instead, and to print what the app receives; their requests go
 *   out over HTTP. What is misspelt in a file, or names data that isn't there, is told as well;
 * - `--platform ios`, to run as on iOS, and `--language de-CH` for another language and region;
 * - `--size 800x500` and `--scheme dark` for the images of analytical cards, and `--to <folder>`
 *   for where files are written;
 * - `--log`, to see all that the runtime logs, with stacks;
 * - `--runtime <folder>`, to run another build than that in dist/.
 *
 * A card that fails is named in one line, and the run ends with the status 1.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, relative, resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { NativeApp } from './NativeApp.ts';
import { type CardSource, findExamples, toSource } from './run/cardSources.ts';
import { findMistakes } from './run/findMistakes.ts';
import { oneOf, toSize } from './run/options.ts';
import { RuntimeLog } from './run/RuntimeLog.ts';
import { watchValues } from './run/watchValues.ts';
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
// a request that is still under way would keep the process
process.exit();

type Options = ReturnType<typeof readOptions>;

function readOptions() {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      platform: { type: 'string', default: 'android' },
      language: { type: 'string', default: 'en' },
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
    query: `?${new URLSearchParams({ 'kaw-ui-language': values.language })}`,
    scheme: oneOf('--scheme', values.scheme, ['light', 'dark']),
    size: toSize(values.size),
    folder: resolve(process.env.INIT_CWD ?? '.', values.to),
    runtime: resolve(process.env.INIT_CWD ?? '.', values.runtime),
    showsLog: values.log,
  };
}

async function run(options: Options): Promise<void> {
  const { sources, areExamples, runtime, platform, query, showsLog } = options;
  const files = Object.assign({}, ...sources.map((source) => source.files));
  const log = new RuntimeLog(showsLog);
  const app = new NativeApp(
    startBuilt(runtime, platform, { files, query, http: !areExamples, console: log.console }),
  );
  if (!areExamples) {
    // an author wants to know what the card's users can't see
    app.platform.call('setLogLevel', 'WARN');
  }
  const findMissingValues = watchValues(app.platform);

  for (const source of sources) {
    try {
      await showCard(app, source, options);
      log.printHeadlines();
    } catch (error) {
      log.clear();
      fail(error, `${source.id}: `);
    }
    for (const advice of adviceFor(source, findMissingValues())) {
      console.error(`${source.id}: ${advice}`);
    }
  }
  app.platform.close();
}

/** Nothing of this is an error for the runtime, so an author would only see that something isn't there. */
function adviceFor({ manifest }: CardSource, missing: string[]): string[] {
  if (!manifest) {
    return [];
  }
  const schema = JSON.parse(readFileSync(join(root, 'docs/manifest.schema.json'), 'utf8'));
  const text = JSON.stringify(manifest);

  return [
    ...findMistakes(manifest, schema),
    ...missing
      .filter((path) => text.includes(path))
      .map((path) => `nothing in the data is called "${path}"`),
  ];
}

async function showCard(app: NativeApp, { id, url }: CardSource, options: Options): Promise<void> {
  const manifest = await ask(app, () => app.manifestOf(id), 'refreshCard', id, url);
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
  const findAnswer = () =>
    [...app.received('updatedSVG'), ...app.received('errorSVG')].find(({ key }) => key === id);
  const answer = await ask(app, findAnswer, 'generateSvg', id, ...size, scheme, id, {});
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

/** Calls an operation, and waits until the runtime is at rest and has answered. */
async function ask<Answer>(
  app: NativeApp,
  find: () => Answer | undefined,
  operation: string,
  ...args: unknown[]
): Promise<Answer> {
  const end = Date.now() + PATIENCE;
  // a server that never answers leaves the runtime at work for ever
  await Promise.race([app.call(operation, ...args), sleep(PATIENCE)]);
  let answer = find();

  while (answer === undefined) {
    if (Date.now() >= end) {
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

/** The command that runs cards, as somebody at a terminal sees it. */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

/**
 * Runs the tool in a process of its own and waits for its end. A failing run doesn't throw here:
 * its exit status comes back with the text of both streams.
 */
function run(source: string, ...options: string[]) {
  const cwd = join(import.meta.dirname, '../..');
  const tool = [
    '--import',
    './tools/typescript.mjs',
    'tools/run.ts',
    '--runtime',
    dist,
    source,
    ...options,
  ];
  // INIT_CWD is where npm was called from; setting it to the root overrides a value inherited from
  // the test run. Warnings of Node itself are turned off because they would land in stderr, which
  // a test below compares to the letter.
  const env = { ...process.env, INIT_CWD: cwd, NODE_NO_WARNINGS: '1' };
  return spawnSync(process.execPath, tool, { cwd, env, encoding: 'utf8' });
}

it('prints the resolved manifest, and nothing else where that can be piped on', () => {
  const { status, stdout } = run('examples/list/manifest.json');
  // JSON.parse throws on text before or after the manifest, which is how this line proves that
  // nothing else was printed.
  expect([status, JSON.parse(stdout)['kaw.card'].type]).toEqual([0, 'List']);
});

it('finds no fault with a component whose modules are files of their own', () => {
  expect(run('examples/component/manifest.json').stderr).toBe('component: done\n');
});

/**
 * Runs a card that exists just for one test. One temporary folder holds the manifest and takes the
 * output, and it is removed when the test finishes, even if an expectation fails.
 */
function runCard(card: object) {
  const folder = mkdtempSync(join(tmpdir(), 'card-'));
  const file = join(folder, 'manifest.json');
  writeFileSync(file, JSON.stringify({ 'kaw.card': card }));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return run(file, '--to', folder);
}

it('names data that a card asks for in vain', () => {
  // Two names are misspelt, "bieks" and "nmae". The price is missing from the first bike but not
  // from the second, so it must not be reported.
  const card = {
    type: 'List',
    data: { json: { bikes: [{ name: 'Tourer' }, { name: 'Racer', price: 900 }] }, path: '/bikes' },
    header: { title: '{/bieks/length} bikes' },
    content: { item: { title: '{nmae}', description: '{price}' } },
  };

  const { status, stderr } = runCard(card);
  // Status 0 belongs to the expectation: names that lead nowhere are reported, but don't make the
  // command fail.
  expect([status, stderr.match(/nothing in the data is called .*/g)]).toEqual([
    0,
    ['nothing in the data is called "/bieks/length"', 'nothing in the data is called "nmae"'],
  ]);
});

/**
 * Both cases below share this row. Its price is a number until the format turns it into text, and
 * its day is in a form that the calendar card can't read.
 */
const data = { json: [{ animal: 'Rex', day: '28.03.2027', price: 900 }] };

// The first expected text breaks off after "900.00", which leaves open what the format puts behind
// the number.
it.each([
  [
    'a formatted measure',
    'leaves out values of "Price" that are no numbers, such as "900.00',
    {
      type: 'Analytical',
      data,
      content: {
        chartType: 'Column',
        dimensions: [{ name: 'Animal', value: '{animal}' }],
        measures: [{ name: 'Price', value: "{= format.currency(${price}, 'EUR') }" }],
        feeds: [
          { uid: 'categoryAxis', type: 'Dimension', values: ['Animal'] },
          { uid: 'valueAxis', type: 'Measure', values: ['Price'] },
        ],
      },
    },
  ],
  [
    'a formatted date',
    `can't read the date "28.03.2027"`,
    {
      type: 'Calendar',
      data,
      content: { item: { template: { title: '{animal}', startDate: '{day}' } } },
    },
  ],
])('tells why %s is missing from the card', (_, reason, card) => {
  expect(runCard(card)).toMatchObject({ status: 0, stderr: expect.stringContaining(reason) });
});

// Port 1 of the own machine normally has no listener, so the request fails at once and needs no
// network.
it.each([
  ['none.json', 'none.json: there is no such file'],
  ['README.md', 'README.md: '],
  ['http://127.0.0.1:1/a.json?key=SECRET', 'http://127.0.0.1:1/a.json could not be loaded'],
])('ends with one line for %s', (source, reason) => {
  const { status, stdout, stderr } = run(source);
  // Splitting the trimmed text must give exactly one entry, so a stack trace behind the message
  // would fail here.
  expect([status, stderr.trim().split('\n')]).toEqual([1, [expect.stringContaining(reason)]]);
  // The address is reported without its query: the key must turn up in neither stream.
  expect(stdout + stderr).not.toMatch(/SECRET|\.invalid/);
});

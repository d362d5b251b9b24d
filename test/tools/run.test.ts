/** The command that runs cards, as somebody at a terminal sees it. */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

function run(source: string) {
  const cwd = join(import.meta.dirname, '../..');
  const tool = ['--import', './tools/typescript.mjs', 'tools/run.ts', '--runtime', dist, source];
  const env = { ...process.env, INIT_CWD: cwd, NODE_NO_WARNINGS: '1' };
  return spawnSync(process.execPath, tool, { cwd, env, encoding: 'utf8' });
}

it('prints the resolved manifest, and nothing else where that can be piped on', () => {
  const { status, stdout } = run('examples/list/manifest.json');
  expect([status, JSON.parse(stdout)['kaw.card'].type]).toEqual([0, 'List']);
});

it('names data that a card asks for in vain', () => {
  const folder = mkdtempSync(join(tmpdir(), 'card-'));
  const file = join(folder, 'manifest.json');
  const card = {
    type: 'List',
    data: { json: { bikes: [{ name: 'Tourer' }, { name: 'Racer', price: 900 }] }, path: '/bikes' },
    header: { title: '{/bieks/length} bikes' },
    content: { item: { title: '{nmae}', description: '{price}' } },
  };
  writeFileSync(file, JSON.stringify({ 'kaw.card': card }));
  onTestFinished(() => rmSync(folder, { recursive: true }));

  const { status, stderr } = run(file);
  expect([status, stderr.match(/nothing in the data is called .*/g)]).toEqual([
    0,
    ['nothing in the data is called "/bieks/length"', 'nothing in the data is called "nmae"'],
  ]);
});

it.each([
  ['none.json', 'none.json: there is no such file'],
  ['README.md', 'README.md: '],
  ['http://127.0.0.1:1/a.json?key=SECRET', 'http://127.0.0.1:1/a.json could not be loaded'],
])('ends with one line for %s', (source, reason) => {
  const { status, stdout, stderr } = run(source);
  expect([status, stderr.trim().split('\n')]).toEqual([1, [expect.stringContaining(reason)]]);
  expect(stdout + stderr).not.toMatch(/SECRET|\.invalid/);
});

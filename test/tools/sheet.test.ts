/** The sheet of chart types, as somebody who looks at it sees it. */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import dark from '../../src/kaw/ui/core/themes/kaw_pellam_dark/library-parameters.json';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

it('shows a classic chart in the colours of a page in the dark theme', () => {
  const folder = mkdtempSync(join(tmpdir(), 'sheet-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The anchors keep the pattern from matching longer names that contain viz/column.
  const tool = ['--import', './tools/typescript.mjs', 'tools/sheet.ts', '^viz/column$'];
  const options = ['--scheme', 'dark', '--runtime', dist, '--to', folder];
  const cwd = join(import.meta.dirname, '../..');
  spawnSync(process.execPath, [...tool, ...options], { cwd });

  // The tool chooses the file's name, so the image is found by its ending. Without one, file is
  // undefined and join throws.
  const [file] = readdirSync(folder).filter((name) => name.endsWith('.svg'));
  const sheet = new DOMParser().parseFromString(
    readFileSync(join(folder, file), 'utf8'),
    'image/svg+xml',
  );
  // Collects the different values of a paint attribute. SVG hands fill and stroke down, so each
  // element's value is read from the nearest element that has the attribute, itself or an
  // ancestor.
  const paints = (selector: string, name: string) =>
    new Set(
      Array.from(sheet.querySelectorAll(selector), (element) =>
        element.closest(`[${name}]`)?.getAttribute(name),
      ),
    );
  // A set with one colour means that every text found has it. If the selector finds nothing, the
  // set is empty and the comparison fails.
  expect(paints('.v-m-root text', 'fill')).toEqual(new Set([dark.kawUiTextColor]));
  expect(paints('.v-gridline-mainline', 'stroke')).toEqual(
    new Set([dark.kawVizChartAxisGridlineColor]),
  );
});

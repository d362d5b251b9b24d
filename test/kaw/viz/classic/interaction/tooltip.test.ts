/*
 * Checks the tooltip from the writing of its values to the box on the page. formatRows is tested
 * on plain rows; createTooltip then shows the real module in a container of fixed size, where
 * place, text and colour are read from the box. The last test covers the order in which the points
 * of two axes are put together.
 */
import { expect, it } from 'vitest';
import formatRows from '../../../../../src/kaw/viz/classic/chart/elements/tooltip/formatRows.ts';
import type {
  Detail,
  DetailRows,
} from '../../../../../src/kaw/viz/classic/chart/elements/tooltip/types.ts';
import modules from '../../../../../src/kaw/viz/classic/modules/Manifest.ts';
import TooltipBundle from '../../../../../src/kaw/viz/classic/modules/manifests/Tooltip.ts';
import tooltipDataHandler from '../../../../../src/kaw/viz/classic/modules/util/tooltipDataHandler.ts';
import ignite from '../../../../../src/kaw/viz/classic/util/ignite.ts';
import { useDevice } from '../../../../support/chartInput.ts';
import type { ClassicModule } from '../../../../support/classicModule.ts';

const measure = (name: string, value: unknown) => ({
  ...{ type: 'measure' as const, id: name, name, value },
});

it.each<[string, unknown, DetailRows, unknown[]]>([
  ['one pattern', '0.0', [measure('a', 1.25), measure('b', null)], ['1.3', null]],
  ['a pattern by id', { b: '0.0' }, [measure('a', 1.25), measure('b', 1.25)], [1.25, '1.3']],
  [
    'the last pattern of a measure group',
    [['0'], ['0.0', '0.00']],
    Object.assign([measure('a', 1.25), measure('b', 1.256)], {
      _context: [null, { path: { mg: 0, mi: 2 } }, { path: { mg: 1, mi: 1 } }],
    }),
    ['1', '1.26'],
  ],
  [
    'times as such',
    '0.0',
    Object.assign([measure('a', 1.25), measure('b', Date.UTC(2027, 0, 9, 8, 5))], {
      timeMeasure: 1,
    }),
    ['1.3', '1/9/2027, 8:05\u202fAM'],
  ],
])('writes the values of a detail with %s', (_name, patterns, rows, expected) => {
  // The rows are changed in place, so the expectation reads the same list again.
  formatRows(rows, patterns);
  expect(rows.map(({ value }) => value)).toEqual(expected);
});

function createTooltip(properties = {}) {
  useDevice('mouse');
  // The registry is shared by the tests, so the module is registered once, by whichever comes
  // first.
  if (!modules.has('kaw.viz.chart.elements.Tooltip')) {
    modules.register(TooltipBundle.module[0]);
  }
  const container = document.body.appendChild(document.createElement('div'));
  // Fixes the room in which the tooltip is placed, independent of any layout in the test document.
  container.getBoundingClientRect = () => new DOMRect(0, 0, 400, 300);
  const tooltip = ignite<ClassicModule>('kaw.viz.chart.elements.Tooltip').properties(properties);
  // The given detail is spread last, so even `data: undefined` counts and takes the default row
  // away.
  const show = (detail: Partial<Detail> = {}) => {
    tooltip.showTooltip({
      ...{ container, mode: 'infoMode', selectedNumber: 0, position: { x: 200, y: 200 } },
      data: [measure('<b>Sales</b>', 5)],
      ...detail,
    });
    const box = container.querySelector<HTMLElement>('.v-m-tooltip')!;
    return { box, top: Number.parseFloat(box.style.top), text: box.textContent };
  };
  return { tooltip, show };
}

it('stands above the pointer, or below it where there is no room', () => {
  const { show } = createTooltip();
  const heightAt = (y: number) => show({ position: { x: 200, y } }).top;

  // With enough room above, the box ends up more than 12 higher than the pointer. At y = 5 there
  // is none, so it goes 13 below, in both modes.
  expect(heightAt(200)).toBeLessThan(200 - 12);
  expect(heightAt(5)).toBe(5 + 13);
  expect(show({ mode: 'actionMode', position: { x: 200, y: 5 } }).top).toBe(5 + 13);
});

it('shows names as they are, and the number of selected values', () => {
  const { tooltip, show } = createTooltip();

  // The 5 is the value and the 3 begins the line with the number, which is why the joined text
  // reads 53. The markup in the name appears as text.
  expect(show({ mode: 'actionMode', selectedNumber: 3 }).text).toBe(
    '<b>Sales</b>:53 values selected',
  );
  // A single selected value gets no such line.
  expect(show({ mode: 'actionMode', selectedNumber: 1 }).text).toBe('<b>Sales</b>:5');
  tooltip.hideTooltip('infoMode');
  expect(show({ data: undefined, mode: 'actionMode', selectedNumber: 2 }).text).toBe(
    '2 values selected',
  );
  tooltip.hideTooltip('actionMode');
  // Without rows or a number, the box that has just been hidden is still shown again.
  expect(show({ data: undefined }).box.style.visibility).toBe('visible');
});

it('leaves the colour of the number to a style sheet that has one', () => {
  const { show } = createTooltip({ footerLabel: { color: '#ff0000' } });
  const colorOf = () =>
    show({ mode: 'actionMode', selectedNumber: 2 }).box.querySelector<HTMLElement>(
      '.v-footer-label',
    )!.style.color;

  expect(colorOf()).toBe('rgb(255, 0, 0)');
  const sheet = document.head.appendChild(document.createElement('style'));
  sheet.textContent = '.page .v-footer-label { color: green }';
  // An inline colour would beat the rule of the sheet, so it is left out as soon as a sheet names
  // the class, even within a longer selector.
  expect(colorOf()).toBe('');
  // Taken out again, as the document is shared with the tests that follow.
  sheet.remove();
});

it('moves with the chart, unless it is anchored', () => {
  const { tooltip, show } = createTooltip();
  const move = (detail: Partial<Detail>, y: number) => {
    const { box, top } = show(detail);
    tooltip.moveTo({ direction: 'Y', offset: { x: 0, y } });
    // The distance moved, so the place at which each tooltip first stood does not matter.
    return Number.parseFloat(box.style.top) - top;
  };

  expect([move({}, -20), move({ isAnchored: true }, -20)]).toEqual([-20, 0]);
});

it('puts the measures of both axes together for each member', () => {
  const [a1, a2, b1, b2, a3, b3] = ['a1', 'a2', 'b1', 'b2', 'a3', 'b3'].map(
    (val) => [{ val }] as any,
  );
  // Members a and b have two measures on the first axis and one on the second; the two numbers say
  // how many points of each group belong to one member.
  const groups = { MG1: [a1, a2, b1, b2], MG2: [a3, b3], MG1Number: 2, MG2Number: 1 };
  const read = (isInner: boolean) =>
    tooltipDataHandler
      .dataTransform({ ...groups, hasMND: true, MNDOnColor: true, MNDInner: isInner })
      .map((points) => points.map(({ val }) => val).join(' '));

  // Inside, two points of the first group and one of the second are taken in turn for each member.
  // Otherwise the second group just follows the first. Either way a single list comes out.
  expect(read(true)).toEqual(['a1 a2 a3 b1 b2 b3']);
  expect(read(false)).toEqual(['a1 a2 b1 b2 a3 b3']);
});

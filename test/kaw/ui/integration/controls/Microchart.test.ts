/*
 * Draws microcharts in list items and in a numeric header, using the small chart library defined
 * next to these tests. A chart section from the manifest is resolved against its entry and turned
 * into a chart control, whose settings are then read back as plain data. Sizes, colours, legends
 * and common widths are checked on the page itself. Theme parameters and element sizes are mocked
 * where a test depends on them.
 */
import { beforeAll, expect, it, vi } from 'vitest';
import Parameters from '../../../../../src/kaw/ui/core/theming/Parameters.ts';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import type { ListSection } from '../../../../../src/kaw/ui/integration/cards/list/sections.ts';
import { Microchart } from '../../../../../src/kaw/ui/integration/controls/Microchart.ts';
import type { ChartSection } from '../../../../../src/kaw/ui/integration/controls/microchart/sections.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { controlsOf } from '../cards/objectCards.ts';
import { errors, manifestOf, show } from '../widgets/cards.ts';
import { defineChartLibrary, settingsOf } from './chartLibrary.ts';

// The chart modules must be defined before the first card asks for them.
beforeAll(defineChartLibrary);

/**
 * The rows hold a further list of dots, so that templates can be nested and a path can go through
 * an index, as in 'rows/0/dots'.
 */
const entry = { n: 7, state: 'Good', title: 'Open', rows: [{ dots: [{ n: 1 }, { n: 2 }] }] };

function showList(chart: ChartSection, json: object[] = [entry]) {
  const content: ListSection = { data: { json }, item: { title: 'Item', chart } };
  return show(manifestOf({ type: 'List', content }));
}

const all = (card: Card, selector: string) => [
  ...card.getDomRef()!.querySelectorAll<HTMLElement>(selector),
];

// Each case gives a section, the height of its chart and the settings expected on the control. A
// target of 0 switches the target value off, and the single fraction of a harvey ball becomes a
// list with one item. The nested line template reads each dot relative to its row, giving y 1 and
// 2. A column chart gets an empty label for a corner that was not given.
it.each<[ChartSection, string, object]>([
  [
    {
      type: 'Bullet',
      value: '{n}',
      color: '{state}',
      target: 0,
      thresholds: [{ value: 5, color: 'Error' }],
    },
    '1rem',
    {
      showTargetValue: false,
      actual: { value: 7, color: 'Good' },
      thresholds: [{ value: 5, color: 'Error' }],
    },
  ],
  [
    { type: 'StackedBar', maxValue: 9, bars: [{ value: '{n}', color: '{state}' }] },
    '1rem',
    { maxValue: 9, bars: [{ value: 7, valueColor: 'Good' }] },
  ],
  [
    { type: 'HarveyBall', total: 9, fraction: '{n}', color: 'Good' },
    '3rem',
    { total: 9, items: [{ fraction: 7, color: 'Good' }] },
  ],
  [
    { type: 'Line', points: [{ x: 0, y: '{n}' }], leftTopLabel: 'a' },
    '3rem',
    { points: [{ x: 0, y: 7 }], leftTopLabel: 'a' },
  ],
  [
    {
      type: 'Line',
      lines: {
        path: 'rows',
        template: { lineType: 'Dotted', points: { path: 'dots', template: { y: '{n}' } } },
      },
    },
    '3rem',
    { lines: [{ type: 'Dotted', points: [{ y: 1 }, { y: 2 }] }] },
  ],
  [
    { type: 'Radial', percentage: '{n}', color: '{state}' },
    '2rem',
    { percentage: 7, valueColor: 'Good' },
  ],
  [
    {
      type: 'Column',
      columns: { path: 'rows/0/dots', template: { value: '{n}' } },
      rightTopLabel: '{title}',
    },
    '3rem',
    { columns: [{ value: 1 }, { value: 2 }], rightTopLabel: { label: 'Open' }, leftTopLabel: {} },
  ],
])('gives a list item the chart %j', async (section, height, settings) => {
  const card = await showList(section);
  // Compares only the settings named here, so further defaults on the chart do no harm.
  expect(settingsOf(controlsOf(card, Microchart)[0].getChart()!)).toMatchObject({
    size: 'Responsive',
    ...settings,
  });
  expect([all(card, '.kawUiIntMicrochartChart')[0].style.height, card.isReady(), errors]).toEqual([
    height,
    true,
    [],
  ]);
});

it('gives a numeric header its chart, without the size and the colour that do not exist', async () => {
  // 'XL' and 'Pink' do not fit the section's type, hence the cast further down.
  const chart = {
    type: 'StackedBar',
    size: 'XL',
    displayValue: '7 of 9',
    color: 'Good',
    bars: [{ color: 'Pink' }],
  };
  const card = await show(
    manifestOf({ header: { type: 'Numeric', chart: chart as ChartSection } }),
  );

  // The colour 'Good' is valid and lands on the displayed value as a class, while the wrong size
  // falls back to Responsive.
  const [value] = all(card, '.kawUiIntMicrochartInHeader .kawUiIntMicrochartValueGood');
  expect([value.textContent, all(card, '.kawUiIntMicrochartSizeResponsive').length]).toEqual([
    '7 of 9',
    1,
  ]);
  expect(errors).toEqual([
    expect.stringContaining("Given 'XL'."),
    expect.stringContaining("Given 'Pink'."),
  ]);
});

it('explains stacked bars in a legend, and does not wait for one that is never rendered', async () => {
  // Kept before the spy is set, since the mock hands other requests on to it and would otherwise
  // call itself for ever.
  const get = Parameters.get;
  // A request may be a name or a structure, and turning it into JSON finds the parameter in both.
  vi.spyOn(Parameters, 'get').mockImplementation((request) =>
    JSON.stringify(request).includes('kawUiBrandColor') ? 'blue' : get(request),
  );
  // The first bar names a colour, so its legend item gets a class. The second has none, so the
  // chart reports kawUiBrandColor and the legend writes the mocked 'blue' as a style.
  const chart: ChartSection = {
    type: 'StackedBar',
    bars: [{ color: 'Good', legendTitle: 'Done' }, { legendTitle: '{title}' }],
  };
  const card = await showList(chart, [entry, { title: 'Second' }]);

  const [first, second] = all(card, '.kawUiIntMicrochartLegendItem > div');
  // Two rows share one legend with one item per bar. The bound title reads 'Second', from the
  // later entry, and not 'Open' from the first.
  expect(all(card, '.kawUiIntMicrochartLegendItem').map((item) => item.textContent)).toEqual([
    'Done',
    'Second',
  ]);
  expect([first.className, second.style.background]).toEqual([
    'kawUiIntMicrochartLegendItemGood',
    'blue',
  ]);
  // With no entries and a hidden chart there is nothing to draw a legend from, and the card must
  // still become ready.
  expect((await showList({ ...chart, visible: false }, [])).isReady()).toBe(true);
});

it('keeps the charts of a list as wide as the narrowest', async () => {
  // The display value rendered right after each chart serves as its width, so the data 120, 90 and
  // 0 sets three widths without any real layout.
  vi.spyOn(Geometry, 'boxOf').mockImplementation((element) => {
    const width = element.matches('.kawUiIntMicrochartChart')
      ? Number(element.nextSibling?.textContent)
      : 0;
    return { x: 0, y: 0, width, height: 0 };
  });
  const card = await showList(
    { type: 'Radial', displayValue: '{n}' },
    [120, 90, 0].map((n) => ({ n })),
  );
  // The smallest width above zero counts. A chart measured as 0 is left out of the comparison but
  // still gets the 90px.
  expect(all(card, '.kawUiIntMicrochartChartInner').map(({ style }) => style.maxWidth)).toEqual([
    '90px',
    '90px',
    '90px',
  ]);
});

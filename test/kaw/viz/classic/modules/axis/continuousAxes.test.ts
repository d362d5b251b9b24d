/*
 * Checks the labels, gridlines and sizes of axes that run along numbers or times. Each test sets
 * up an axis with a scale of its own, draws it into a detached drawing and compares texts,
 * coordinates or the preferred size. The sizes are worked out from the height of a line of text
 * and the fixed parts of an axis, so text measuring must be installed before anything is drawn.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import type {
  AxisPosition,
  AxisProperties,
  ValueAxisCore,
} from '../../../../../../src/kaw/viz/classic/modules/axis/contract.ts';
import timeValueAxisCore from '../../../../../../src/kaw/viz/classic/modules/axis/timeValueAxisCore.ts';
import valueAxisCore from '../../../../../../src/kaw/viz/classic/modules/axis/valueAxisCore.ts';
import NodeSelection from '../../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import scale from '../../../../../../src/kaw/viz/classic/svg/scale.ts';
import installTextMeasuring from '../../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { createAxisStyle } from '../../../../../support/classicAxes.ts';

const LINE_HEIGHT = 14.4;
/** Tick, gaps on both sides of the labels, and half the line. */
const BARE = 5 + 2 * 6 + 0.5;

interface Wanted extends AxisProperties {
  domain?: readonly (number | Date)[];
  range?: number[];
  position?: AxisPosition;
}

/**
 * A standing axis has its range turned round, because y grows downwards in a drawing and larger
 * values belong at the top.
 */
function createValueAxis({ domain = [0, 100], range, position, ...properties }: Wanted = {}) {
  const isLying = position === 'top' || position === 'bottom';
  const axisScale = scale
    .linear()
    .domain(domain)
    .range(range ?? (isLying ? [0, 400] : [400, 0]));
  return valueAxisCore()
    .properties(properties)
    .style(createAxisStyle())
    .position(position ?? 'left')
    .axScale(axisScale);
}

/**
 * Makes a new drawing each time, so an axis that is drawn twice doesn't mix its old elements with
 * the new ones.
 */
function draw(core: ValueAxisCore): NodeSelection<any> {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  const group = NodeSelection.of(svg).append('g');
  core(group);
  return group;
}

const textsOf = (group: NodeSelection<any>) =>
  group
    .selectAll('.v-label text')
    .nodes()
    .map((node) => node.textContent);

beforeAll(installTextMeasuring);

describe('value axis', () => {
  // In percent mode values are multiplied by 100, and a format is used only if it shows
  // percentages itself: "0%" turns 0.5 into "50%", while "#,##0" and the number format beside it
  // are ignored. A number format that can't be read is treated as if none were given. A range of
  // 10 is lower than one line, so no label is drawn.
  it.each<[string, Wanted, string[]]>([
    ['both ends beside round values', { domain: [-37, 112] }, ['112', '100', '50', '0', '-37']],
    ['tiny values', { domain: [0, 4e-9] }, ['4e-9', '3e-9', '2e-9', '1e-9', '0']],
    ['shares', { domain: [0, 0.5], isPercentMode: true }, ['50', '40', '30', '20', '10', '0']],
    [
      'shares with a format for amounts',
      {
        domain: [0, 1],
        isPercentMode: true,
        label: { formatString: '#,##0', numberFormat: '.1f' },
      },
      ['100', '80', '60', '40', '20', '0'],
    ],
    [
      'shares with a format of their own',
      { domain: [0, 0.5], isPercentMode: true, label: { formatString: '0%' } },
      ['50%', '40%', '30%', '20%', '10%', '0%'],
    ],
    [
      'a number format',
      { domain: [0, 4000], label: { numberFormat: ',.1f' } },
      ['4,000.0', '3,000.0', '2,000.0', '1,000.0', '0.0'],
    ],
    [
      'a format that is none',
      { domain: [0, 4], label: { numberFormat: '??' } },
      ['4', '3', '2', '1', '0'],
    ],
    ['a single value', { domain: [7, 7] }, []],
    ['too little room for two', { domain: [0, 4], range: [10, 0] }, []],
  ])('labels %s', (_, wanted, expected) => {
    expect(textsOf(draw(createValueAxis(wanted)))).toEqual(expected);
  });

  it('keeps zero and both ends where labels would overlap', () => {
    // On 92 units the value 0 lies at 23, a quarter of the way. The round values between 0 and 300
    // are dropped, but these three stay.
    const wanted: Wanted = { domain: [-100, 300], position: 'bottom', range: [0, 92] };
    expect(textsOf(draw(createValueAxis(wanted)))).toEqual(['-100', '0', '300']);
  });

  // The numbers are x1, y1, x2 and y2 of the middle line, which lies at 200. At the left and at
  // the top the line starts behind the axis, so the thickness is added; at the right and at the
  // bottom it runs back to 0 from -300.
  it.each<[AxisPosition, (thickness: number) => number[]]>([
    ['left', (thickness) => [thickness, 200, thickness + 300, 200]],
    ['right', () => [-300, 200, 0, 200]],
    ['top', (thickness) => [200, thickness, 200, thickness + 300]],
    ['bottom', () => [200, -300, 200, 0]],
  ])('draws gridlines from an axis at the %s across the plot', (position, expectedOf) => {
    const gridline = { length: 300, color: '#d8d8d8', size: 2, type: 'dotted' };
    const core = createValueAxis({ position, domain: [0, 2], gridline });
    const lines = draw(core).selectAll('.v-gridline-mainline');
    const middle = ['x1', 'y1', 'x2', 'y2'].map((name) =>
      Number(lines.nodes()[1].getAttribute(name)),
    );

    expect(lines.size()).toBe(3);
    expect(middle).toEqual(expectedOf(core.getPreferredSize().spacings[0]));
    expect(lines.attr('stroke-dasharray')).toBe('3, 2');
    core.properties({ gridline: { showFirstLine: true, showLastLine: true, type: 'incised' } });
    // The first and last lines are left out by default. With them there are five, and an incised
    // line consists of two elements, which makes ten.
    expect(draw(core).selectAll('.v-gridline-mainline, .v-gridline-incisedline').size()).toBe(10);
  });

  it('needs room for its labels, and beyond its ends', () => {
    const lying = createValueAxis({ position: 'bottom' });
    expect(lying.getPreferredSize()).toEqual({
      width: 401,
      height: BARE + LINE_HEIGHT,
      spacings: [BARE + LINE_HEIGHT],
    });
    // Half of the outer label sticks out beyond each end. "100" has three digits and "0" has one,
    // hence the factor of 3.
    expect(lying.endPadding()).toBeCloseTo(3 * lying.startPadding(), 5);
    // Without labels one of the two gaps goes as well: 5 + 6 + 0.5 = 11.5.
    expect(lying.properties({ label: { visible: false } }).getPreferredSize().height).toBe(11.5);

    const tooShort = createValueAxis({ range: [10, 0] });
    // Labels that find no room take no width and no padding, but both gaps around them remain.
    // Only an empty range, as in the next check, brings the size down to 0.
    expect([tooShort.getPreferredSize().width, tooShort.startPadding()]).toEqual([BARE, 0]);
    expect(createValueAxis({ range: [0, 0] }).getPreferredSize()).toEqual({
      width: 0,
      height: 0,
      spacings: [],
    });
  });

  it('turns its labels with an axis in space', () => {
    // Reads the anchor and the angle of the first label, the angle being the second part of its
    // transform.
    const lean = (degrees: number) => {
      const text = draw(createValueAxis({ position: 'bottom' }).angle(90).tickAngle(degrees))
        .selectAll('.v-label text')
        .nodes()[0];
      return [text.getAttribute('text-anchor'), text.getAttribute('transform')!.split(' ')[1]];
    };
    // Beyond a right angle the text would stand on its head, so it is turned by another 180
    // degrees and anchored at its other end: 120 becomes -60, and -120 becomes 60.
    expect([lean(60), lean(120), lean(-120)]).toEqual([
      ['start', '60'],
      ['end', '-60'],
      ['end', '60'],
    ]);
  });
});

describe('time axis', () => {
  const HOUR = 3_600_000;
  // Built from local parts, as the labels are written in local time too. Months count from 0, so 2
  // means March.
  const start = new Date(2019, 2, 30, 5).getTime();
  const createTimeAxis = (hours: number, settings: object) =>
    timeValueAxisCore()
      .style(createAxisStyle())
      .position('bottom')
      .axScale(
        Object.assign(scale.time(), settings)
          .domain([start, start + hours * HOUR])
          .range([0, 900]),
      );

  // The hours are chosen to reach the third label: 14 is twice 7 hours, 480 is twenty days, and
  // 17,544 is 731 days, two years with a leap day. The escape is the narrow space that stands
  // before AM and PM.
  it.each([
    [0, 7, 14, ['3/30/2019, 5:00\u202fAM', '3/30/2019, 12:00\u202fPM', '3/30/2019, 7:00\u202fPM']],
    [1, 10, 480, ['3/30/2019', '4/9/2019', '4/19/2019']],
    [2, 9, 13_000, ['3/2019', '12/2019', '9/2020']],
    [3, 1, 17_544, ['2019', '2020', '2021']],
  ])('writes times of unit %i that lie %i apart', (timeUnit, timeUnitGap, hours, expected) => {
    const core = createTimeAxis(hours, { timeUnit, timeUnitGap, tickNum: 3 });
    expect(textsOf(draw(core))).toEqual(expected);
  });

  it('shows all ticks of the user, also where they overlap', () => {
    // An hour is 1.8 units long here, as 500 hours share 900, so the two labels surely overlap.
    // The tick without a text is labelled "No value" and not with its time.
    const userTicks = [{ value: start }, { value: start + HOUR, text: 'Lunch' }];
    expect(textsOf(draw(createTimeAxis(500, { userTicks })))).toEqual(['No value', 'Lunch']);
  });
});

/*
 * Checks the chart tooltips in a document: the rows and texts they show, when they open and close,
 * and where they are put. setUp builds a container, a tooltip and a show function that merges a
 * partial record into a default one and hands back the popup. The content and showing tests read
 * the resulting elements, while the tables of placement call the tooltip's own calculations with
 * fixed numbers. Those calculations are not given the mode as an argument, so a tooltip has to be
 * shown before they are called.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import AlignToUtil from '../../../../../src/kaw/viz/chart/behavior/config/AlignToUtil.ts';
import { AreaChartTooltip } from '../../../../../src/kaw/viz/chart/behavior/config/tooltip/AreaChartTooltip.ts';
import { Tooltip } from '../../../../../src/kaw/viz/chart/behavior/config/tooltip/Tooltip.ts';
import type {
  TooltipMode,
  TooltipRecord,
  TooltipRow,
} from '../../../../../src/kaw/viz/chart/behavior/config/tooltip/types.ts';
import installTextMeasuring from '../../../../../src/kaw/viz/host/installTextMeasuring.ts';
import { useDevice } from '../../../../support/chartInput.ts';
import { tooltipLines, tooltipProperties } from './tooltips.ts';

/**
 * The same 400 × 300 as the container of setUp, but counted from the chart's own corner rather
 * than from the page.
 */
const LIMIT = { top: 0, left: 0, bottom: 300, right: 400 };
const SIZE = { width: 50, height: 40 };

const city = (value: unknown = 'Oslo'): TooltipRow => ({
  id: 'City',
  name: 'City',
  type: 'Dimension',
  value,
});
const sales = (value: unknown = 4): TooltipRow => ({
  id: 'Sales',
  name: 'Sales',
  type: 'Measure',
  value,
});

/**
 * Has to be called while a test runs, because onTestFinished ties the removal of the element to
 * the current test.
 */
function place(style: string): HTMLElement {
  const element = document.body.appendChild(document.createElement('div'));
  element.style.cssText = style;
  onTestFinished(() => element.remove());
  return element;
}

/** Over a chart of 400 × 300 whose corner is at 100, 50. */
function setUp(properties: object = {}, TooltipClass = Tooltip) {
  const container = place('left: 100px; top: 50px');
  const tooltip = new TooltipClass(tooltipProperties(properties));
  // Fields of the record win over the defaults even when they are undefined, so a record with
  // data: undefined shows no rows at all. The further arguments go to showTooltip unchanged.
  const show = (record: Partial<TooltipRecord> = {}, ...rest: [any?, boolean?]) => {
    const position = { x: 300, y: 200 };
    tooltip.showTooltip(
      { container, mode: 'infoMode', position, data: [sales()], ...record },
      ...rest,
    );
    // The container starts empty, so its first child is the popup.
    return container.firstElementChild as HTMLElement;
  };

  // Selects the mouse for every test that calls setUp. A test for touch has to switch the device
  // afterwards, or this call would undo it.
  useDevice('mouse');
  installTextMeasuring();
  container.setAttribute('actualWidth', '400');
  container.setAttribute('actualHeight', '300');
  return { tooltip, container, show };
}

describe('content', () => {
  // The value has two parts, which are expected on separate lines. With bValueDate the name is
  // left out, with bTimeRange it stands before the time.
  const time = { type: 'Dimension', name: 'From', value: { time: '9:30', day: 'May 1' } } as const;

  // Each case gives a record and the lines it leads to. A 0 is a value and is shown, while null
  // becomes "No value". The number of selected values appears only in actionMode, and for a single
  // one only if there are no rows to show.
  it.each<[string, Partial<TooltipRecord>, string[]]>([
    [
      'dimensions first, as text',
      { data: [sales(0), city('<b>x</b>')] },
      ['City: <b>x</b>', 'Sales: 0'],
    ],
    ['missing values', { data: [city(null), sales(null)] }, ['City: No value', 'Sales: No value']],
    ['display texts', { data: [{ ...city(), 'value.d': 'Capital' }] }, ['City: Capital']],
    ['a time', { data: [{ ...time, bValueDate: true }] }, ['9:30', 'May 1']],
    ['an end of a range', { data: [{ ...time, bTimeRange: true }] }, ['From: 9:30', 'May 1']],
    ['no count while hovering', { selectedNumber: 2 }, ['Sales: 4']],
    ['no count for one point', { mode: 'actionMode', selectedNumber: 1 }, ['Sales: 4']],
    [
      'the count of several',
      { mode: 'actionMode', selectedNumber: 2 },
      ['Sales: 4', '2 values selected'],
    ],
    [
      'the count alone',
      { mode: 'actionMode', selectedNumber: 1, data: undefined },
      ['1 value selected'],
    ],
  ])('shows %s', (_name, record, lines) => {
    const { show, container } = setUp();
    // A first tooltip with default content is shown on purpose: its rows must be gone when the
    // record under test is drawn.
    show();
    const popup = show(record);

    expect(tooltipLines(container)).toEqual(lines);
    // The line that separates rows from the count is expected only where both are present, which
    // is true of the one case that ends with "2 values selected".
    expect(!!popup.querySelector('.v-separationline')).toBe(lines.at(-1) === '2 values selected');
  });

  it('takes names from a style rule and colours from the properties, and floats names for right to left', () => {
    const { show } = setUp({
      background: { color: 'url(/x)' },
      bodyMeasureLabel: { color: 'red' },
    });
    // The style rule finds the row by Sales and replaces its name by Plan. The last argument turns
    // on right to left.
    const popup = show({}, { dataName: { Sales: 'Plan' } }, true);
    const { textContent, style } = popup.querySelector<HTMLElement>('.v-body-measure-label')!;

    expect([textContent, style.color, style.cssFloat]).toEqual(['Plan:', 'red', 'left']);
    // The background was given as a url instead of a colour, and no part of it may reach the
    // markup.
    expect(popup.outerHTML).not.toContain('url(');
  });

  it('wraps long texts, and shortens them only while it has to stay inside the chart', () => {
    // Eight times 32 characters less the last blank makes 255, far more than fits on a line.
    const words = 'A rather long name of a member. '.repeat(8).trim();
    const linesWith = (layinChart: boolean) => {
      const { show, container } = setUp({ layinChart });
      show({ data: [city(words), sales()] });
      return tooltipLines(container)!;
    };

    // The long value is cut after three lines, the last of which ends with dots. Its name and also
    // the short row of Sales are then split into a line for the name and one for the value.
    expect(linesWith(true)).toEqual([
      'City:',
      expect.any(String),
      expect.any(String),
      expect.stringMatching(/\.\.\.$/),
      'Sales:',
      '4',
    ]);
    // Joining the lines gives back the full text, so wrapping by itself loses no word.
    expect(linesWith(false).join(' ')).toBe(`City: ${words} Sales: 4`);
  });

  it('scrolls the rows of a selection that are too many for the chart', () => {
    const { show } = setUp();
    const popup = show({ mode: 'actionMode', data: Array.from({ length: 20 }, () => sales()) });
    const { style } = popup.querySelector<HTMLElement>('.v-tooltip-mainDiv-scrollable-container')!;

    // The popup may take 225 of the chart's 300 pixels, and the scrolling part inside is 20 lower
    // than that.
    expect([popup.style.maxHeight, style.height, style.overflowY]).toEqual([
      '225px',
      '205px',
      'scroll',
    ]);
  });
});

describe('showing', () => {
  it('hides only for its own mode or for any, and shows nothing while it is turned off', () => {
    const { tooltip, show, container } = setUp();
    const off = setUp({ visible: false });

    show();
    // The tooltip was opened in infoMode, so a request to hide the one of actionMode leaves it
    // open. Without a mode the request applies to whichever is shown.
    tooltip.hideTooltip('actionMode');
    expect([tooltip.isShown(), tooltipLines(container)]).toEqual([true, ['Sales: 4']]);
    tooltip.hideTooltip();
    expect([tooltip.isShown(), tooltipLines(container), container.textContent]).toEqual([
      false,
      null,
      '',
    ]);

    off.show();
    expect([off.tooltip.isShown(), tooltipLines(off.container)]).toEqual([false, null]);
  });

  it("waits for the application's part of a selection, and draws only the latest", async () => {
    // Collects the resolve function of each promise that preRender returns, so that the test
    // decides when the application is done.
    const finish: (() => void)[] = [];
    const postRender = vi.fn();
    const preRender = (area: HTMLElement) => {
      area.append('Open');
      return new Promise<void>((resolve) => finish.push(resolve));
    };
    const { tooltip, show, container } = setUp({ preRender, postRender });

    show({ mode: 'actionMode', data: [sales(1)] });
    // Hiding comes before the promise is settled. When it settles late, it must not bring the
    // tooltip back.
    tooltip.hideTooltip();
    // Resolving only queues what waits for the promise. The await gives that a turn before the
    // next check.
    await finish[0]();
    expect(tooltipLines(container)).toBeNull();

    const popup = show({ mode: 'actionMode', data: [sales(2)] });
    // postRender is already called with the popup's first child while the rows are still held
    // back.
    expect([postRender.mock.lastCall, tooltipLines(container)]).toEqual([[popup.firstChild], null]);
    await finish[1]();
    // The rows are put before the area that the application filled, hence "Open" at the end.
    expect([tooltipLines(container), popup.textContent]).toEqual([['Sales: 2'], 'Sales:2Open']);

    // A tooltip for hovering has no such area and does not call preRender, so there are still just
    // two promises.
    expect([show().querySelector('.v-tooltip-extension'), finish.length]).toEqual([null, 2]);
  });

  it('closes by its button on a touch device, unseen by the chart', () => {
    const { tooltip, show, container } = setUp();
    const [closed, seen] = [vi.fn(), vi.fn()];
    // Comes after setUp, which selects the mouse, and before show, which draws the button.
    useDevice('touch');
    tooltip.onClose(closed);
    const button = show().querySelector('.v-closeButton')!;

    // The events start at a child of the button and bubble. The container is an ancestor of the
    // popup, so its listener would be called if they were not stopped on the way. Both events
    // together may report only one closing.
    for (const type of ['touchstart', 'touchend']) {
      container.addEventListener(type, seen);
      button.firstChild!.dispatchEvent(new Event(type, { bubbles: true }));
    }
    expect([closed.mock.calls.length, seen.mock.calls, tooltipLines(container)]).toEqual([
      1,
      [],
      null,
    ]);
  });
});

describe('placement', () => {
  it('stays inside the chart, or else inside the page', () => {
    // Positions are in page coordinates: 101 is one pixel right of the chart's left edge at 100. A
    // tooltip centred there sticks out to the left, which is corrected to 0 only when it has to
    // stay inside the chart.
    const position = { x: 101, y: 200 };
    const leftWith = (layinChart: boolean) =>
      Number.parseFloat(setUp({ layinChart }).show({ position }).style.left);

    expect(leftWith(true)).toBe(0);
    expect(leftWith(false)).toBeLessThan(-20);
  });

  it('aligns itself with an element, also after it was parked', () => {
    const { tooltip, show } = setUp();
    const target = {
      dom: place('left: 400px; top: 100px; width: 20px; height: 10px'),
      pos: 'l',
    } as const;
    const position = {
      x: 0,
      y: 0,
      offset: { x: -10 },
      alignTo: { source: { pos: 'r' as const }, target },
    };

    show();
    tooltip.hideTooltip();
    // The right middle of the tooltip goes to the left middle of the target at 400, 105. Left is
    // 400 − 80 − 10 for the offset − 100 for the container = 210, and top is 105 − 15 − 50 = 40.
    const { style } = show({ position, forceStyle: { width: '80px', height: '30px' } });
    expect([style.left, style.top]).toEqual(['210px', '40px']);
  });

  it('takes each direction of an alignment from the last record that names it', () => {
    const source = { dom: place('width: 10px; height: 10px'), pos: 'l' } as const;
    const to = (at: number) => ({
      source,
      target: { dom: place(`left: ${at}px; top: ${at}px`), pos: 'r' as const },
    });

    // The source is 10 high and aligned by its middle, so y is 100 − 5 = 95. In the list below,
    // the second record names only x and replaces the 100 of the first by 200, while y stays.
    expect(AlignToUtil.calculate({ ...to(100), aspects: 'y' })).toEqual({ y: 95 });
    expect(AlignToUtil.calculate([to(100), { ...to(200), aspects: 'x' }])).toEqual({
      x: 200,
      y: 95,
    });
  });

  // The corner is the expected left and top. "touch" is not a mode of the tooltip but selects the
  // calculation for mobile devices.
  type Case = [
    kind: 'plain' | 'area',
    how: TooltipMode | 'touch',
    x: number,
    y: number,
    direction: string | undefined,
    corner: number[],
  ];
  // biome-ignore format: a table
  it.each<Case>([
    ['plain', 'infoMode', 200, 100, undefined, [175, 48]],
    ['plain', 'infoMode', 390, 50, undefined, [350, 63]],
    ['plain', 'actionMode', 10, 100, undefined, [0, 52]],
    ['plain', 'actionMode', 200, 20, undefined, [175, 29]],
    ['plain', 'touch', 200, 100, undefined, [164, 52]],
    ['plain', 'touch', 370, 55, undefined, [339, 79]],
    ['area', 'infoMode', 100, 100, 'right', [108, 50]],
    ['area', 'infoMode', 380, 30, 'right', [322, 40]],
    ['area', 'infoMode', 100, 100, undefined, [75, 50]],
    ['area', 'infoMode', 100, 280, 'bottom', [110, 232]],
    ['area', 'infoMode', 100, 100, 'inside', [75, 100]],
    ['area', 'actionMode', 100, 100, 'top', [100, 60]],
    ['area', 'actionMode', 380, 20, 'top', [330, 20]],
    ['area', 'actionMode', 30, 100, 'left', [30, 60]],
    ['area', 'touch', 200, 100, undefined, [164, 41]],
    ['area', 'touch', 340, 100, 'top', [290, 52]],
    ['area', 'touch', 100, 255, 'bottom', [100, 215]],
  ])('puts a %s tooltip (%s) for %i, %i towards %s', (kind, how, x, y, direction, corner) => {
    const { tooltip, show } = setUp({}, kind === 'area' ? AreaChartTooltip : Tooltip);
    show({ mode: how === 'touch' ? 'actionMode' : how });
    const calculate = how === 'touch' ? '_calculateMobilePos' : '_calculateDesktopPos';

    // Object.values relies on the result listing left before top. In the first case left is 200 −
    // 50 / 2 = 175. In the second, 390 − 25 = 365 would end beyond 400, so it becomes 350, and the
    // tooltip goes below the point because there is no room above.
    expect(Object.values(tooltip[calculate](LIMIT, { x, y, direction }, SIZE))).toEqual(corner);
  });

  // The margin is on the side of the tooltip that faces the point. At 100 the tooltip fits to the
  // left, so the margin is on its right. At 55 its width of 50 and a gap of 8 need 58, so it
  // changes sides and the margin with it.
  it.each<[TooltipMode, number, string | undefined, object]>([
    ['infoMode', 100, 'left', {}],
    ['actionMode', 100, 'left', { right: 8, bottom: 10 }],
    ['actionMode', 55, 'left', { left: 8, bottom: 10 }],
    ['actionMode', 100, 'bottom', { left: 10, top: 8 }],
    ['actionMode', 360, undefined, { right: 8, bottom: 8 }],
  ])(
    "gives an area's tooltip (%s) at %i towards %s a margin that faces the point",
    (mode, x, direction, padding) => {
      const { tooltip, show } = setUp({}, AreaChartTooltip);
      show({ mode });
      expect(tooltip._getPadding(LIMIT, { x, y: 100, direction }, SIZE)).toEqual(padding);
    },
  );
});

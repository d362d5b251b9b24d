/** The sliders that lie over a chart, and the chart with a range to pick. */
import { beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { FeedItem } from '../../../../src/kaw/viz/zt5/controls/common/feeds/FeedItem.ts';
import { VizRangeSlider } from '../../../../src/kaw/viz/zt5/controls/VizRangeSlider.ts';
import { VizSlider } from '../../../../src/kaw/viz/zt5/controls/VizSlider.ts';
import { VizSliderBasic } from '../../../../src/kaw/viz/zt5/controls/VizSliderBasic.ts';
import { DimensionDefinition } from '../../../../src/kaw/viz/zt5/data/DimensionDefinition.ts';
import { FlattenedDataset } from '../../../../src/kaw/viz/zt5/data/FlattenedDataset.ts';
import { MeasureDefinition } from '../../../../src/kaw/viz/zt5/data/MeasureDefinition.ts';
import { key, mouse, touch } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';

// The container joins the page first and gets its id afterwards, as appendChild returns the
// element it added. It stays for the whole run, and show places its controls there by that id.
beforeAll(() => {
  document.body.appendChild(document.createElement('div')).id = 'sliders';
});

/**
 * Destruction is registered before the control is placed, so it is also cleaned up when rendering
 * or a later expectation fails. The flush lets the rendering finish, without which getDomRef would
 * find no parts to act on. Call it from a running test, since onTestFinished has no meaning
 * elsewhere.
 */
async function show<Shown extends Control>(control: Shown): Promise<Shown> {
  onTestFinished(() => control.destroy());
  control.placeAt('sliders');
  await platform.flush();
  return control;
}

/**
 * Presses on the named part, but moves and releases on the body, as a pointer does once it has
 * left a small handle. The positions are page pixels, not slider values.
 */
function drag(slider: VizSliderBasic, part: string, from: number, to: number): void {
  mouse('mousedown', slider.getDomRef(part), { clientX: from });
  mouse('mousemove', document.body, { clientX: to });
  mouse('mouseup', document.body);
}

/**
 * The key press names no target, so the field has to hold the focus before it. ENTER is what
 * submits the text; setting the DOM value alone leaves it merely typed.
 */
function typeInto(slider: VizSliderBasic, index: number, text: string): void {
  const field = slider._getInputFields()[index];
  field.focus();
  field.setDOMValue(text);
  key('ENTER');
}

/**
 * Waits 120 ms of real time, for texts that are written a while after the change that causes them.
 * A flush is not enough there.
 */
const announced = () => new Promise((resolve) => setTimeout(resolve, 120));
/**
 * Gives undefined instead of failing if the part is not rendered.
 */
const textOf = (slider: Control, part: string) => slider.getDomRef(part)?.textContent;

describe('the single slider', () => {
  it('snaps a value, keeps it within the limits, and shows it without a rendering', async () => {
    const slider = await show(
      new VizSliderBasic({ value: 148, max: 200, step: 5, name: 'n', showAdvancedTooltip: true }),
    );
    // The trace with a step of 5: 148 becomes 150 on creation, 12.5 lies halfway and goes up to
    // 15, NaN leaves the 15 in place, 999 is cut to 200, and 51 falls to 50. NaN must come after a
    // known value, or keeping the old one would not show.
    const values = [slider.getValue()];
    for (const wanted of [12.5, Number.NaN, 999, 51]) {
      values.push(slider.setValue(wanted).getValue());
    }
    expect(values).toEqual([150, 15, 15, 200, 50]);
    // Nothing is flushed after the last setValue, so these parts must have been updated in place.
    // 50 out of 200 puts the handle at 25%.
    expect([
      slider.getDomRef('handle')!.style.left,
      slider.getDomRef('input')!.getAttribute('value'),
      textOf(slider, 'Tooltip'),
    ]).toEqual(['25%', '50', '50']);
    // With snapping off, 51 stays between two steps.
    expect(slider.setValue(51, { snapValue: false }).getValue()).toBe(51);
  });

  it('follows a finger from the track, and reports keys only when they move it', async () => {
    const log: string[] = [];
    const slider = await show(
      new VizSliderBasic({
        width: '200px',
        change: (event) => log.push(`change ${event.getParameter('value')}`),
        liveChange: (event) => log.push(`live ${event.getParameter('value')}`),
      }),
    );
    // No style sheet is loaded here, so the track gets its inset by hand. It then runs from 20 to
    // 180 px, and a touch is converted against these bounds rather than the 200 px of the control.
    const track = slider.getDomRef('inner')!;
    // as the style sheet has it
    Object.assign(track.style, { left: '20px', width: '160px' });
    // a finger that only stops a flick of the page moves nothing
    document.dispatchEvent(new Event('scroll'));
    touch('touchstart', track, { x: 60, cancelable: false });
    touch('touchend', track, { x: 60 });
    // (100 - 20) / 160 gives 50, and (178 - 20) / 160 is 98.75%, which snaps to 99. Moves are
    // reported live, and the change follows once when the finger lifts.
    touch('touchstart', track, { x: 100 });
    touch('touchmove', track, { x: 178 });
    touch('touchend', track, { x: 178 });
    await platform.flush();
    // From 99 the first key reaches the limit of 100 and reports the change before the live one.
    // The second has nowhere to go, so it adds nothing to the log.
    key('ARROW_UP');
    key('PLUS');
    expect(log).toEqual(['live 50', 'live 99', 'change 99', 'change 100', 'live 100']);
  });
});

describe('the range slider', () => {
  // Without other settings the slider covers 0 to 100 on 200 px, so one unit is 2 px in the cases
  // below. The listener is attached after the first rendering, so nothing reported while the
  // slider is built gets into the list.
  async function rangeSlider(settings: Settings<VizRangeSlider>) {
    const changes: unknown[] = [];
    const slider = await show(new VizRangeSlider({ width: '200px', ...settings }));
    slider.attachChange((event) => changes.push(event.getParameter('range')));
    return { slider, changes };
  }

  // At 2 px a unit, 61 px is 30.5 and snaps to 31. A handle stops one step before the other, at 49
  // or 21, instead of passing it. The bar between them keeps its width of 30 when pushed against
  // the end, giving 70 to 100. A press on the free track to the right brings the nearer end there:
  // 170 px is 85.
  it.each([
    ['handle1', 40, 61, [31, 50]],
    ['handle1', 40, 180, [49, 50]],
    ['handle2', 100, 0, [20, 21]],
    ['progress', 60, 400, [70, 100]],
    ['rightMock', 160, 170, [20, 85]],
  ])('is dragged at %s from %d to %d', async (part, from, to, range) => {
    const { slider, changes } = await rangeSlider({ range: [20, 50] });
    drag(slider, part, from, to);
    // A move after the release must do nothing. The list with a single entry also shows that a
    // drag reports its change once, not for each move.
    mouse('mousemove', document.body, { clientX: 10 });
    expect([changes, slider.getRange()]).toEqual([[range], range]);
  });

  // The upper handle is pressed in all cases, yet the direction of the drag decides which end
  // moves: at 100 and 100, going left to 40 px lowers the start to 20. Handles one step apart, as
  // at 99 and 100, count as covering each other too. With a wider gap the pressed handle would
  // stop at its neighbour.
  it.each([
    [[100, 100], 200, 40, [20, 100]],
    [[0, 0], 0, 40, [0, 20]],
    [[99, 100], 198, 40, [20, 100]],
  ])('parts the handles that cover each other at %j', async (range, from, to, expected) => {
    const { slider } = await rangeSlider({ range });
    drag(slider, 'handle2', from, to);
    expect(slider.getRange()).toEqual(expected);
  });

  // An arrow moves by 1, PAGE_UP or an arrow with Ctrl by 10, and an arrow with Alt is left alone.
  // HOME takes the upper handle down to one step above the lower one, while on the bar it shifts
  // both ends and keeps the distance of 30.
  it.each([
    ['handle1', 'PAGE_UP', {}, [[30, 50]]],
    ['handle1', 'ARROW_UP', {}, [[21, 50]]],
    ['handle2', 'ARROW_DOWN', { ctrlKey: true }, [[20, 40]]],
    ['handle2', 'ARROW_DOWN', { altKey: true }, []],
    ['handle2', 'HOME', {}, [[20, 21]]],
    ['progress', 'HOME', {}, [[0, 30]]],
  ] as const)('is moved at %s by %s %o', async (part, name, modifiers, expected) => {
    const { slider, changes } = await rangeSlider({ range: [20, 50] });
    key(name, slider.getDomRef(part), modifiers);
    expect(changes).toEqual(expected);
  });

  it('ignores the user while it is disabled', async () => {
    const { slider, changes } = await rangeSlider({ enabled: false });
    drag(slider, 'handle1', 0, 50);
    key('END', slider.getDomRef('handle1'));
    // 0 to 100 is the range a slider has when none is given.
    expect([changes, slider.getRange()]).toEqual([[], [0, 100]]);
  });

  // Expected are the two tooltips, the label with the width, the right edge of the left part, the
  // left edge of the right part, and the overlap class. For 20 to 50 the right edge is 100 - 20 =
  // 80%. When both ends are equal the tooltips still differ by one step, 0 and 1 or 99 and 100,
  // although the width reads 0%.
  it.each([
    [
      [20, 50],
      ['20', '50', '30%', '80%', '50%', false],
    ],
    [
      [0, 0],
      ['0', '1', '0%', '100%', '0%', true],
    ],
    [
      [100, 100],
      ['99', '100', '0%', '0%', '100%', true],
    ],
  ])('shows the range %j', async (range, expected) => {
    const { slider } = await rangeSlider({ range });
    expect([
      ...['LeftTooltip', 'RightTooltip', 'label'].map((part) => textOf(slider, part)),
      slider.getDomRef('leftMock')!.style.right,
      slider.getDomRef('rightMock')!.style.left,
      slider.getDomRef('handle2')!.classList.contains('kawMSliderHandleOverlap'),
    ]).toEqual(expected);
  });

  it('snaps a range that came before its limits, and warns of one outside them', async () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // The range stands before max and step on purpose. Checked at once against the default end of
    // 100, 143 would be cut to 100; checked once all settings are in, it snaps to 140 and 260 is
    // cut to 200. The warning quotes the range as given, before either correction.
    const { slider } = await rangeSlider({ range: [143, 260], max: 200, step: 10 });
    expect(slider.getRange()).toEqual([140, 200]);
    expect(warning.mock.calls.map(([text]) => text)).toEqual([
      'Warning: Property wrong range: [143,260] not in the range: [0,200]',
    ]);
  });

  it('rejects a typed value outside its limits, and swaps its tooltips for one beyond the end', async () => {
    const { slider, changes } = await rangeSlider({ range: [20, 50], inputsAsTooltips: true });
    const fields = slider._getInputFields();
    typeInto(slider, 0, '120');
    expect([fields[0].getValueState(), changes]).toEqual(['Error', []]);

    // 70 goes into the lower field although the upper end is 50. The range keeps the order of its
    // two values, [70, 50], while the fields show them sorted, so the typed number moves to the
    // second field.
    typeInto(slider, 0, '70');
    await platform.flush();
    expect([changes, fields.map((field) => field.getValue())]).toEqual([[[70, 50]], ['50', '70']]);
    // The focus follows the value that was typed, so the next arrow key still changes the first
    // entry of the range, from 70 to 71.
    expect(document.activeElement).toBe(fields[1].getFocusDomRef());
    key('ARROW_UP');
    expect(slider.getRange()).toEqual([71, 50]);
  });

  it('writes the texts of its frame as text, and announces a positive width', async () => {
    const { slider } = await rangeSlider({});
    // The frame's text looks like markup deliberately: parsed as HTML, the tag would vanish from
    // textContent and the comparisons below would fail.
    slider.setParentFrame({ _getTooltipContent: (_low, _high, side) => `<b>${side}` });
    // With the values reversed, the first handle holds the upper end. It is therefore announced as
    // the right one with the frame's "end" text, and the width is 20%, not -20%.
    slider.setRange([70, 50]);
    await announced();
    const handle = slider.getDomRef('handle1')!;
    expect([
      textOf(slider, 'LeftTooltip'),
      handle.getAttribute('aria-valuetext'),
      document.getElementById(handle.getAttribute('aria-labelledby')!)!.textContent,
      slider.getDomRef('progress')!.getAttribute('aria-valuetext'),
    ]).toEqual([
      '<b>start',
      '<b>end. Range Width is 20%',
      'Right handle',
      'From <b>start to <b>end. Range Width is 20%',
    ]);
  });
});

describe('the chart with a range', () => {
  // Days of January 2024. Numbers outside the month roll over, so day(-20) is 11 December 2023 and
  // day(40) is 9 February.
  const day = (number: number) => Date.UTC(2024, 0, number);

  // The type of the first member decides between a time axis and a category axis, so a list should
  // not mix them. All members get the same sales, as only their positions along the axis matter.
  // The settings come last and can replace any of the defaults.
  async function chartOf(members: unknown[], settings: Settings<VizSlider> = {}) {
    const isTime = typeof members[0] === 'number';
    const reports: unknown[] = [];
    const dimension = { name: 'At', value: '{at}', dataType: isTime ? 'date' : 'string' };
    const control = await show(
      new VizSlider({
        vizType: isTime ? 'timeseries_line' : 'column',
        models: new JSONModel(members.map((at) => ({ at, sales: 3 }))),
        dataset: new FlattenedDataset({
          dimensions: [new DimensionDefinition(dimension)],
          measures: [new MeasureDefinition({ name: 'Sales', value: '{sales}' })],
          data: { path: '/' },
        }),
        feeds: [
          new FeedItem({
            uid: isTime ? 'timeAxis' : 'categoryAxis',
            type: 'Dimension',
            values: ['At'],
          }),
          new FeedItem({ uid: 'valueAxis', type: 'Measure', values: ['Sales'] }),
        ],
        // Listening from construction on means that a report made during the first rendering would
        // be caught too.
        rangeChanged: (event) => reports.push(event.getParameter('data')),
        ...settings,
      }),
    );
    return { control, slider: control._slider, reports };
  }

  it('lays the slider over the plot, and reports each picked run of categories once', async () => {
    const { control, slider, reports } = await chartOf(['a', 'b', 'c', 'd'], {
      _categoryRange: { start: { At: 'b' }, end: { At: 'c' } },
    });
    // The plot is narrower than the control because of its axis, so the slider takes its left edge
    // and width from the laid-out plot. Four categories fill 25% each, hence b to c is 25 to 75.
    const { x, width } = control._chart._states()!.plot.sizeInfo;
    expect([slider.getLeft(), slider.getWidth()]).toEqual([`${x}px`, `${width}px`]);
    expect([slider.getRange(), textOf(slider, 'RightTooltip')]).toEqual([[25, 75], 'c']);
    expect(control.getDomRef()!.querySelector('title')!.textContent).toBe(
      'A noninteractive Column Chart with Range Slider ',
    );

    // The first HOME shifts the range to 0 to 50, which is a and b. The second changes nothing and
    // must not be reported again.
    key('HOME', slider.getDomRef('progress'));
    key('HOME', slider.getDomRef('progress'));
    expect(reports).toEqual([{ data: [{ At: 'a' }, { At: 'b' }] }]);

    // The range is held in percent, so it survives the new layout while the width in pixels
    // shrinks with the plot.
    control.setWidth('500px');
    await platform.flush();
    expect([slider.getRange(), Number.parseFloat(slider.getWidth()) < 500]).toEqual([
      [0, 50],
      true,
    ]);
    key('HOME', slider.getDomRef('progress'));
    // After the new width the run is reported once more, although the range is still 0 to 50.
    expect(reports).toHaveLength(2);
  });

  // With three categories, b begins at 33.33%. Rounded to a whole 33, the start would still touch
  // the share of a, which must not appear in the report.
  it('takes in no neighbour of a category that begins between two percents', async () => {
    const { slider, reports } = await chartOf(['a', 'b', 'c'], {
      _categoryRange: { start: { At: 'b' }, end: { At: 'b' } },
    });
    key('END', slider.getDomRef('handle2'));
    expect(reports).toEqual([{ data: [{ At: 'b' }, { At: 'c' }] }]);
  });

  it('runs from the left, as its axis does, where the writing runs from the right', async () => {
    // The writing direction is global, so it is put back even if the test fails.
    Localization.setRTL(true);
    onTestFinished(() => Localization.setRTL(false));
    const { slider } = await chartOf(['a', 'b', 'c', 'd']);
    // Both keys have to raise the value, giving 2%. Were the slider mirrored, the right arrow
    // would count downwards instead.
    key('ARROW_RIGHT', slider.getDomRef('handle1'));
    key('ARROW_UP', slider.getDomRef('handle1'));
    expect(slider.getDomRef('handle1')!.style.left).toBe('2%');
  });

  // Days 1 to 11 span ten days, so day 6 lies at 50%. An end beyond the data is cut to it, and one
  // that cannot be read as a time leaves that side open. A range wholly outside, one that runs
  // backwards, or data of a single day gives the full 0 to 100.
  it.each([
    [[1, 11], { start: day(-20), end: new Date(day(6)) }, [0, 50]],
    [[1, 11], { start: day(6), end: 'never' }, [50, 100]],
    [[1, 11], { start: day(40), end: day(50) }, [0, 100]],
    [[1, 11], { start: day(8), end: day(3) }, [0, 100]],
    [[5], { start: day(-20), end: day(40) }, [0, 100]],
  ])('over the days %j takes the range %j', async (days, range, expected) => {
    const { control, slider } = await chartOf(days.map(day));
    control.setRange(range);
    await platform.flush();
    expect(slider.getRange()).toEqual(expected);
  });

  it('reports times, and keeps them over the given range', async () => {
    const { control, slider, reports } = await chartOf([day(1), day(11)]);
    // Setting the range from code reports nothing; the key press from 49 to 50 makes the single
    // report, and 50% is day 6.
    slider.setRange([49, 100]);
    key('ARROW_UP', slider.getDomRef('handle1'));
    expect(reports).toEqual([{ start: { At: day(6) }, end: { At: expect.any(Number) } }]);

    // Day 2 would be 10% on the slider, but what the user has picked outranks a range given later.
    control.setRange({ end: day(2) });
    await platform.flush();
    expect(slider.getRange()).toEqual([50, 100]);
  });

  // Without data there is no plot to lie over, so the slider is left out of the page rather than
  // rendered without a size.
  it('hides the slider where there is no plot', async () => {
    const control = await show(new VizSlider());
    expect(control._slider.getDomRef()).toBeNull();
  });
});

/** The controls that pick a number or a state. */
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import { RangeSlider } from '../../../../src/kaw/m/RangeSlider.ts';
import { RatingIndicator } from '../../../../src/kaw/m/RatingIndicator.ts';
import { ResponsiveScale } from '../../../../src/kaw/m/ResponsiveScale.ts';
import { Slider } from '../../../../src/kaw/m/Slider.ts';
import { StepInput } from '../../../../src/kaw/m/StepInput.ts';
import { Switch } from '../../../../src/kaw/m/Switch.ts';
import { RangeSlider as OlderRangeSlider } from '../../../../src/kaw/ui/commons/RangeSlider.ts';
import Messaging from '../../../../src/kaw/ui/core/Messaging.ts';
import localization from '../../../../src/kaw/ui/core/util/_LocalizationHelper.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { key, mouse, press, tap, touch, type } from '../../../support/gestures.ts';
import { flush, show, useDevice } from '../popups/page.ts';
import { leave, listen, textsOf } from './fields.ts';

// The test that holds a button down fakes the timers and does not put them back itself. Doing it
// here works even if it fails halfway.
afterEach(() => vi.useRealTimers());

/**
 * Has to be called before the control is shown, so that it is drawn for this direction from the
 * start.
 */
const useRTL = (isRTL: boolean) => vi.spyOn(Localization, 'getRTL').mockReturnValue(isRTL);

describe('a step input', () => {
  // Selects what is there first, so the text replaces the former value instead of joining it. It
  // does not leave the field: a test that wants the value committed calls leave() afterwards.
  async function typeInto(input: StepInput, text: string) {
    input.focus();
    input._getInput().selectText(0);
    type(text);
    await flush();
  }

  it('keeps what is being typed when the language changes', async () => {
    const input = await show(new StepInput({ value: 7, displayValuePrecision: 2 }));
    const language = Localization.getLanguage();
    // The language is global, so it is put back even when an expectation fails. Otherwise later
    // tests would format their numbers in German.
    onTestFinished(() => Localization.setLanguage(language));
    // Registers the input among the elements that a change of language updates. Nothing else here
    // tells it of the new language.
    localization.registerForUpdate('Elements', () => ({ input: input as object }));
    await typeInto(input, '1.');
    Localization.setLanguage('de');
    await flush();
    // Goes on where "1." ended. Had the change of language redrawn the field from its value, the
    // begun number would be lost. The point typed before and the comma shown afterwards belong to
    // the same 1.25.
    type('25');
    await leave();
    expect([input.getValue(), input._getInput().getValue()]).toEqual([1.25, '1,25']);
  });

  it('follows the wheel, but not one that scrolls the page when the field comes under the pointer', async () => {
    const input = await show(new StepInput({ value: 3 }));
    // The clock stands still, so the turn over the page and the first one over the field happen at
    // the same moment and count as one scrolling. A second later, the field may take the wheel.
    const now = vi.spyOn(Date, 'now').mockReturnValue(10_000);
    // A prevented event means that the field has used the wheel for itself. Otherwise the page
    // goes on scrolling.
    const turn = (target: Element) => mouse('mousewheel', target).defaultPrevented;
    input.focus();
    turn(document.body);
    expect([turn(input.getDomRef()!), input._getInput().getValue()]).toEqual([false, '3']);
    now.mockReturnValue(11_000);
    expect([turn(input.getDomRef()!), input._getInput().getValue()]).toEqual([true, '2']);
  });

  // The first row would give 0.30000000000000004 by plain addition. Ctrl goes straight to the
  // limit, up to 10 or down to -4. Shift takes the larger step: 5 - 3 * 1 = 2. With "Multiple", 7
  // goes down to 5, the next multiple of the step, and not to 2.
  it.each([
    [{ value: 0.2, step: 0.1, displayValuePrecision: 1 }, 'ARROW_UP', {}, 0.3],
    [{ value: 9, step: 2, max: 10 }, 'ARROW_UP', { ctrlKey: true }, 10],
    [{ value: 5, largerStep: 3 }, 'ARROW_DOWN', { shiftKey: true }, 2],
    [{ value: 5, min: -4 }, 'ARROW_DOWN', { shiftKey: true, ctrlKey: true }, -4],
    [{ value: 4, step: 0.5, max: 10 }, 'PAGE_UP', { shiftKey: true }, 7],
    [{ value: 7, step: 5, stepMode: 'Multiple' }, 'ARROW_DOWN', {}, 5],
  ] as const)(
    'with %o goes by %s %o to %d, and commits on Enter',
    async (settings, name, init, end) => {
      const input = await show(new StepInput(settings));
      const log = listen(input, 'change');
      input.focus();
      key(name, undefined, init);
      // Stepping alone reports nothing; the new number waits for Enter.
      expect(log).toEqual([]);
      key('ENTER');
      // The second Enter, and the leaving after it, find nothing new to commit, so the log keeps a
      // single line.
      key('ENTER');
      await leave();
      expect(log).toEqual([`change ${end}`]);
    },
  );

  it('takes steps back on Escape', async () => {
    const input = await show(new StepInput({ value: 3 }));
    const log = listen(input, 'change');
    input.focus();
    key('ARROW_UP');
    key('ESCAPE');
    // Leaving commits what stands in the field. As Escape has put the 3 back before, there is no
    // change to report.
    await leave();
    expect([input.getValue(), log]).toEqual([3, []]);
  });

  it('takes only what can become a number, and flags one beyond a limit', async () => {
    const input = await show(new StepInput({ min: -1, displayValuePrecision: 2 }));
    // The x is dropped, and so are the digits behind the second decimal, which leaves -1.23. That
    // is below the minimum of -1, yet it becomes the value: a limit gives an error, but does not
    // correct the user.
    await typeInto(input, '-1x.2345');
    await leave();
    const field = input._getInput();
    expect([input.getValue(), field.getValueState()]).toEqual([-1.23, 'Error']);
    expect(field.getValueStateText()).toBe('Enter a number that is -1 or greater.');
  });

  // A result of 7 is the starting value and means that the text was refused as a whole. German
  // takes a point or a space between thousands, but "1.5" and "12 13" have no three digits behind
  // theirs. Reading just a part would turn such texts into 15, 1 or 12.
  it.each([
    ['fr', '1 234,56', 1234.56],
    ['de', '1.234,56', 1234.56],
    ['de', '1 234,56', 1234.56],
    ['de', '12 13', 7],
    ['de', '1.5', 7],
    ['en', '1,5', 7],
    ['de-CH', '0,5', 0.5],
  ])('in %s takes %s as %d, and none of its digits alone', async (language, text, value) => {
    const former = Localization.getLanguage();
    onTestFinished(() => Localization.setLanguage(former));
    Localization.setLanguage(language);
    const input = await show(new StepInput({ value: 7, displayValuePrecision: 2 }));
    await typeInto(input, text);
    await leave();
    expect(input.getValue()).toBe(value);
  });

  it('without decimals, takes none of their digits for the whole number', async () => {
    const input = await show(new StepInput({ value: 2 }));
    // The field has no decimals, so the point must not simply be skipped: "2.50" would become 250.
    await typeInto(input, '2.50');
    await leave();
    expect([input.getValue(), input._getInput().getDOMValue()]).toEqual([2, '2']);
  });

  it('takes no part of a pasted number that is written as elsewhere, and shows so', async () => {
    const input = await show(new StepInput({ value: 7, displayValuePrecision: 2 }));
    const field = input.getFocusDomRef() as HTMLInputElement;
    field.focus();
    // Set at once and followed by one input event, as pasting does, so no single key could be held
    // back on the way. The whole text has to be judged afterwards.
    field.value = '1.234,56';
    field.dispatchEvent(new Event('input', { bubbles: true }));
    await leave();
    expect(input.getValue()).toBe(7);
    expect(document.querySelector('.kawMStepInputRefused')).not.toBeNull();
  });

  it('takes a further digit at the end of a long number, and tells screen readers each step', async () => {
    const input = await show(new StepInput({ value: 1000 }));
    input.focus();
    // A position behind the last character puts the cursor at the end, so the 0 makes 10000 of
    // 1000.
    input._getInput().selectText(9);
    type('0');
    key('ARROW_UP');
    expect(input.getFocusDomRef()!.getAttribute('aria-valuetext')).toBe('10001');
  });

  it('follows the language', async () => {
    const input = await show(new StepInput({ value: 1.5, displayValuePrecision: 1 }));
    localization.registerForUpdate('Elements', () => ({ input: input as object }));
    const language = Localization.getLanguage();
    onTestFinished(() => Localization.setLanguage(language));
    Localization.setLanguage('de');
    // Checked without a flush, so the text has to be formatted anew within the change of language
    // itself.
    expect(input._getInput().getValue()).toBe('1,5');
  });

  it('has its error taken back by a number within the limits', async () => {
    const models = new JSONModel({ degrees: 37 });
    const input = await show(new StepInput({ models, value: '{/degrees}', max: 45 }));
    // Has the errors of the input turned into messages, whose number is compared with the state
    // below.
    Messaging.registerObject(input, true);
    // The second error in a row must replace the message of the first, not add one. The last row
    // types the number that the model already holds, as "3,8" was refused: the value does not
    // change, and the error has to go all the same.
    for (const [text, state] of [
      ['99', 'Error'],
      ['98', 'Error'],
      ['38', 'None'],
      ['3,8', 'Error'],
      ['38', 'None'],
    ]) {
      await typeInto(input, text);
      await leave();
      await flush();
      expect([input.getValueState(), Messaging.getMessageModel().getData().length]).toEqual([
        state,
        state === 'Error' ? 1 : 0,
      ]);
    }
  });

  it('keeps what is no number in view, as an error that another record does not take over', async () => {
    const models = new JSONModel({ degrees: 37 });
    const input = await show(new StepInput({ models, value: '{/degrees}' }));
    await typeInto(input, '3,8');
    await leave();
    await flush();
    const field = input._getInput();
    expect([field.getDOMValue(), field.getValueState(), input.getValue()]).toEqual([
      '3,8',
      'Error',
      37,
    ]);
    // Another number from the model stands for the next record. It replaces both the refused text
    // and its error, which belonged to the former one.
    models.setProperty('/degrees', 36);
    await flush();
    expect([field.getDOMValue(), field.getValueState()]).toEqual(['36', 'None']);
    await typeInto(input, '3,8');
    await leave();
    // Leaving has moved the focus away, so the key is sent to the inner field by name.
    key('ESCAPE', field._getInner());
    await flush();
    expect([field.getDOMValue(), field.getValueState()]).toEqual(['36', 'None']);
  });

  it("keeps the application's value state until that sets a value", async () => {
    const input = await show(new StepInput({ valueState: 'Warning', value: 1 }));
    press(input.getId('incrementBtn'));
    await flush();
    expect([input.getValue(), input.getValueState()]).toEqual([2, 'Warning']);
    // setValue() runs before the press, as its result supplies the ID. From then on the control
    // sets the state itself, so "Warning" does not come back with the step to 6.
    press(input.setValue(5).getId('incrementBtn'));
    await flush();
    expect([input.getValue(), input.getValueState()]).toEqual([6, 'None']);
  });

  it('spins up to its limit while a button is held, and commits once', async () => {
    const input = await show(new StepInput({ max: 4 }));
    const log = listen(input, 'change');
    vi.useFakeTimers();
    mouse('mousedown', input.getId('incrementBtn'));
    // Long enough to get from 0 to the maximum of 4 and to go on beyond it, so the limit has to
    // stop the counting.
    vi.advanceTimersByTime(5000);
    // A browser sends the click after the mouse button is released. It must not count as another
    // step or commit again.
    for (const name of ['mouseup', 'click']) {
      mouse(name, input.getId('incrementBtn'));
    }
    expect(log).toEqual(['change 4']);
    // Lets run what is still waiting on the fake clock, before the real one returns.
    vi.runOnlyPendingTimers();
  });

  it.each([
    [5, '5.00'],
    [1.5, '1.50'],
    [1.239, '1.24'],
  ])('shows %d on a phone as %s', async (value, text) => {
    // Set before the input is created, so that it is built for a phone. There, whole numbers get
    // their decimals too, and 1.239 is rounded to 1.24.
    useDevice('phone');
    const input = await show(new StepInput({ value, displayValuePrecision: 2 }));
    expect(input._getInput().getDOMValue()).toBe(text);
  });
});

describe('a switch', () => {
  // A move by 5 is still a tap and turns the switch on. One by 15 is a drag that does not get far
  // enough, so it stays off, while 17 is enough. From right to left the direction turns round: -17
  // switches on and 17 does nothing.
  it.each([
    [false, 5, true],
    [false, 15, false],
    [false, 17, true],
    [true, 17, false],
    [true, -17, true],
  ])(
    'that is off, in right-to-left %s, after a move by %d is on: %s',
    async (isRTL, distance, state) => {
      useRTL(isRTL);
      const control = await show(new Switch());
      touch('touchstart', control, { x: 100 });
      touch('touchmove', control, { x: 100 + distance });
      touch('touchend', control, { x: 100 + distance });
      expect(control.getState()).toBe(state);
    },
  );

  it('changes once for each tap and key, unless it is disabled', async () => {
    const states: boolean[] = [];
    const control = await show(
      new Switch({ change: (event) => states.push(event.getParameter('state')) }),
    );
    press(control);
    key('SPACE', control);
    key('ENTER', control);
    tap(control);
    // Disabled before the key arrives, which therefore adds no fifth state.
    key('ENTER', control.setEnabled(false));
    expect(states).toEqual([true, false, true, false]);
  });
});

describe('a finger on a control that moves sideways', () => {
  it.each([
    [Switch, 'inner'],
    [Slider, 'inner'],
    [RangeSlider, 'inner'],
    [OlderRangeSlider, 'bar'],
  ])('changes %o by a tap, and not while it scrolls the page', async (Moved, part) => {
    const control = await show(new Moved());
    const changes = vi.fn();
    control.attachEvent('change', changes);
    const element = control.getDomRef(part)!;
    // Gives the part a fixed place and width, from which a position is worked out.
    vi.spyOn(element, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 200, 10));
    // Both gestures start at 50. Without the tap that follows, a control that ignored every touch
    // would pass the first expectation as well.
    const goTo = (place: { x: number; y: number }) => {
      touch('touchstart', element, { x: 50 });
      touch('touchmove', element, place);
      touch('touchend', element, place);
    };
    // 12 to the side but 90 down: the finger scrolls the page, although it has also moved
    // sideways.
    goTo({ x: 62, y: 90 });
    expect(changes).not.toHaveBeenCalled();
    // A finger hardly ever lifts exactly where it came down, so a move by a pixel or two still has
    // to count as a tap.
    goTo({ x: 51, y: 2 });
    expect(changes).toHaveBeenCalledOnce();
  });

  it('moves it where no touch can be cancelled, as in the body, but not to stop a flick', async () => {
    const control = await show(new Switch());
    const drag = () => {
      // A touch that cannot be cancelled is no sure sign of scrolling, so the switch may not
      // ignore it for that alone. What decides is whether the page has just scrolled.
      touch('touchstart', control, { x: 100, cancelable: false });
      touch('touchmove', control, { x: 150 });
      touch('touchend', control, { x: 150 });
      return control.getState();
    };
    document.dispatchEvent(new Event('scroll'));
    expect(drag()).toBe(false);
    // Read before the getter is replaced, so it is the real time plus a second. The same drag then
    // comes long enough after the scroll event to move the switch.
    const later = new Event('now').timeStamp + 1000;
    vi.spyOn(Event.prototype, 'timeStamp', 'get').mockReturnValue(later);
    expect(drag()).toBe(true);
  });
});

describe('a slider', () => {
  // Puts the track at 0 with a width of 200, so that a clientX of 100 is its middle.
  function widen(slider: Slider) {
    vi.spyOn(slider.getDomRef('inner')!, 'getBoundingClientRect').mockReturnValue(
      new DOMRect(0, 0, 200, 10),
    );
  }

  // The move goes to 62 of 200, which is 0.31 and becomes 0.3 on steps of 0.1. From right to left
  // it counts from the other end: 1 - 0.31 = 0.69, so 0.7.
  it.each([
    [false, 0.3],
    [true, 0.7],
  ])('follows the mouse on its steps, right-to-left: %s', async (isRTL, end) => {
    useRTL(isRTL);
    const slider = await show(new Slider({ max: 1, step: 0.1 }));
    const log = listen(slider, 'liveChange', 'change');
    widen(slider);
    mouse('mousedown', slider.getDomRef('inner'), { clientX: 100 });
    // Sent to the body, as a drag has to go on when the pointer leaves the slider.
    mouse('mousemove', document.body, { clientX: 62 });
    mouse('mouseup', document.body);
    await flush();
    expect(log).toEqual(['liveChange 0.5', `liveChange ${end}`, `change ${end}`]);
    expect(slider.getDomRef('handle')!.style[isRTL ? 'right' : 'left']).toBe(`${end * 100}%`);
  });

  it('labels every second tick mark with the texts of its scale', async () => {
    const scale = new ResponsiveScale({ tickmarksBetweenLabels: 2 });
    // Replaces the method on this one scale, as an application does that has texts of its own. The
    // value 999 lies beyond the maximum, so the handle has to read out the text for 40.
    scale.getLabel = (value) => `day ${value}`;
    const slider = await show(
      new Slider({ value: 999, max: 40, step: 10, enableTickmarks: true, scale }),
    );
    expect(textsOf('.kawMSliderLabel')).toEqual(['day 0', 'day 20', 'day 40']);
    expect(slider.getDomRef('handle')!.getAttribute('aria-valuetext')).toBe('day 40');
  });

  it.each([100, 103, 202])('spreads its tick marks over the whole way to %d', async (max) => {
    await show(new Slider({ max, enableTickmarks: true }));
    const ticks = [...document.querySelectorAll<HTMLElement>('.kawMSliderTick')];
    // There is one gap fewer than there are marks, and the width of a mark is the gap in percent.
    // Whatever number of marks is drawn for a maximum, the gaps must add up to 100.
    expect((ticks.length - 1) * Number.parseFloat(ticks[0].style.width)).toBeCloseTo(100);
  });

  it('skips no step on its way back from a limit between two', async () => {
    const slider = await show(new Slider({ value: 10, max: 10, step: 3 }));
    key('ARROW_DOWN', slider.getFocusDomRef());
    // The steps are 0, 3, 6 and 9, and the limit lies behind the last one. Going back a full step
    // from 10 would end at 7 and pass over 9.
    expect(slider.getValue()).toBe(9);
  });

  // What is shown is corrected, but the model is not: 12.4 appears as 12 and 250 as 100, while the
  // data stays as it was. The key then saves the end that it moved, 13, and leaves 250 alone. In
  // the second row the ends are the wrong way round, and the key saves them in order.
  it.each([
    [12.4, 250, [12, 100], { low: 13, high: 250 }],
    [90, 20, [20, 90], { low: 21, high: 90 }],
  ])(
    'changes the record from %d to %d only when the user does',
    async (low, high, range, moved) => {
      const model = new JSONModel({ low, high });
      const slider = await show(
        new RangeSlider({ models: model, value: '{/low}', value2: '{/high}' }),
      );
      expect([slider.getRange(), model.getData()]).toEqual([range, { low, high }]);
      document.getElementById(slider.getId('handle1'))?.focus();
      key('ARROW_RIGHT');
      await flush();
      expect(model.getData()).toEqual(moved);
    },
  );

  it('shows a value as it is once the limits have come that allow it', async () => {
    const model = new JSONModel({ low: 120, high: 180 });
    const settings = { value: '{/low}', value2: '{/high}', max: '{/max}' } as const;
    const slider = await show(new RangeSlider({ models: model, ...settings }));
    // The model has no maximum yet, so both ends are held at 100. The real values must not be lost
    // by that, or the limit of 200 would come too late for them.
    expect(slider.getRange()).toEqual([100, 100]);
    model.setProperty('/max', 200);
    await flush();
    expect(slider.getRange()).toEqual([120, 180]);
  });

  it('moves the upper end of a range, and no other, for as long as the keys go there', async () => {
    const slider = await show(new RangeSlider({ value: 20, value2: 60 }));
    document.getElementById(slider.getId('handle2'))?.focus();
    for (let step = 0; step < 3; step += 1) {
      key('ARROW_RIGHT');
      // Draws the slider anew after each key, as an application may in answer to a change. The
      // next key has no target, so the focus has to be back on the upper handle: 60 + 3 = 63.
      slider.invalidate();
      await flush();
    }
    expect(slider.getRange()).toEqual([20, 63]);
  });

  it('keeps the handles of a range in order, and takes a value typed into a tooltip', async () => {
    const slider = await show(
      new RangeSlider({ showAdvancedTooltip: true, inputsAsTooltips: true }).setRange([60, 20]),
    );
    slider.focus();
    key('END');
    expect(slider.getRange()).toEqual([60, 60]);
    await flush();
    // F2 goes from the handle into the field of its tooltip, which is the active element on the
    // next line. Enter takes 7.4 as 7, on the steps of the slider, and hands the focus back.
    key('F2');
    (document.activeElement as HTMLInputElement).value = '7.4';
    key('ENTER');
    expect([slider.getRange(), document.activeElement?.id]).toEqual([
      [7, 60],
      slider.getId('handle1'),
    ]);
  });
});

it('shows a rating to the half star without changing it, and takes whole stars', async () => {
  const rating = await show(new RatingIndicator({ value: 3.7 }));
  expect([rating.getDomRef()!.getAttribute('aria-valuenow'), rating.getValue()]).toEqual([
    '3.5',
    3.7,
  ]);
  const log = listen(rating, 'change');
  // Goes from 3.7 to the next whole star, 4, and not to 4.7. The last key comes after the rating
  // has been set to display only, so it adds nothing to the log.
  key('ARROW_UP', rating);
  press(document.querySelector('[data-rating="2"]'));
  key('END', rating.setDisplayOnly(true));
  expect(log).toEqual(['change 4', 'change 2']);
});

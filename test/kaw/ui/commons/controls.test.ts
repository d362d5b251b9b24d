/*
 * Drives small input controls through simulated presses, keys and typed text, then reads the
 * outcome from their getters, events or DOM. Where a test needs DOM, it places the control in
 * 'content' and awaits platform.flush() first, so that the nodes exist. The segmented button does
 * without both, because its test reads state alone.
 */
import { expect, it } from 'vitest';
import { ToggleButton } from '../../../../src/kaw/m/ToggleButton.ts';
import { ColorPicker } from '../../../../src/kaw/ui/commons/ColorPicker.ts';
import { RangeSlider } from '../../../../src/kaw/ui/commons/RangeSlider.ts';
import { SegmentedButton } from '../../../../src/kaw/ui/commons/SegmentedButton.ts';
import { Slider } from '../../../../src/kaw/ui/commons/Slider.ts';
import { TextField } from '../../../../src/kaw/ui/commons/TextField.ts';
import { TriStateCheckBox } from '../../../../src/kaw/ui/commons/TriStateCheckBox.ts';
import { key, press } from '../../../support/gestures.ts';
import { platform } from '../../../support/platform.ts';

it('makes things that differ the same, then turns them all off', async () => {
  const states: unknown[] = [];
  const box = new TriStateCheckBox({
    text: 'Labels',
    selectionState: 'Mixed',
    change: (event) => states.push(event.getParameter('selectionState')),
  }).placeAt('content');
  await platform.flush();
  expect(box.getDomRef()?.getAttribute('aria-checked')).toBe('mixed');

  // Mixed leads to Checked, not to Unchecked, so two presses are needed to end with nothing
  // selected.
  press(box);
  press(box);
  await platform.flush();
  expect(states).toEqual(['Checked', 'Unchecked']);
  expect(box.getDomRef()?.getAttribute('aria-checked')).toBe('false');
});

it('moves by small steps, unless it only shows its value', async () => {
  const slider = new Slider({ min: 0, max: 1, smallStepWidth: 0.25 }).placeAt('content');
  await platform.flush();
  const grip = slider.getDomRef()?.querySelector<HTMLElement>('.kawUiSliGrip');
  const pressRight = () => key('ARROW_RIGHT', grip);

  pressRight();
  expect(slider.getValue()).toBe(0.25);
  // The key still reaches the grip. Without a check for editable, the value would go on from 0.25
  // to 0.5.
  slider.setEditable(false);
  pressRight();
  expect(slider.getValue()).toBe(0.25);
});

it('keeps a range on the steps, as they are written', async () => {
  // In floating point 0.2 + 0.1 is 0.30000000000000004 and 0.1 * 6 is 0.6000000000000001, so
  // unrounded sums would fail the exact comparisons below.
  const range = { min: 0, max: 0.6, value: 0.2, value2: 0.6, smallStepWidth: 0.1 };
  const slider = new RangeSlider({ ...range, totalUnits: 6, stepLabels: true }).placeAt('content');
  await platform.flush();
  key('ARROW_RIGHT', slider.oGrip);
  expect(slider.getValue()).toBe(0.3);
  const texts = [...slider.getDomRef()!.querySelectorAll('.kawUiSliText')];
  expect(texts.map((text) => text.textContent).join()).toBe('0,0.1,0.2,0.3,0.4,0.5,0.6');
});

it('shows which button is selected also where that is named before the buttons', () => {
  const selected = new ToggleButton();
  // The settings name the selected button before the list that contains it, so the selection must
  // hold although the button is not yet among the buttons.
  new SegmentedButton({ selectedButton: selected, buttons: [new ToggleButton(), selected] });
  expect(selected.getPressed()).toBe(true);
});

it('picks a colour by its channels and as text', async () => {
  const picked: unknown[] = [];
  const picker = new ColorPicker({
    colorString: 'rgba(0,0,255,0.5)',
    liveChange: (event) => picked.push(event.getParameters()),
  }).placeAt('content');
  await platform.flush();
  // An alpha of 0.5 stands at 50 on the opacity slider. END takes it to its maximum, which is
  // reported as alpha 1.
  const [, , blue, opacity] = picker._getSliders();
  expect([blue.getValue(), opacity.getValue()]).toEqual([255, 50]);

  key('END', opacity.getFocusDomRef());
  expect(picked).toMatchObject([{ r: 0, g: 0, b: 255, h: 240, alpha: 1 }]);
  expect(picker.getColorString()).toBe('#0000ff');

  const field = picker.getAggregation('_field') as TextField;
  field.setDOMValue('red');
  field.onChange();
  // The empty object matches the earlier event whatever it holds; the array still has to have
  // exactly two entries.
  expect(picked).toMatchObject([{}, { r: 255, g: 0, b: 0, h: 0, alpha: 1 }]);
  expect(field.getValue()).toBe('#ff0000');

  // Without the leading # the text is refused, and the field falls back to the last valid colour.
  field.setDOMValue('00ff00');
  field.onChange();
  expect([picker.getColorString(), field.getValue()]).toEqual(['#ff0000', '#ff0000']);
});

it('takes so many characters', async () => {
  const field = new TextField({ maxLength: 5 }).placeAt('content');
  await platform.flush();
  expect(field.getFocusDomRef()?.getAttribute('maxlength')).toBe('5');
});

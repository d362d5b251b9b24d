/** A field that is locked while its picker is open, as pages do when they save. */
import { expect, it } from 'vitest';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { DatePicker } from '../../../../src/kaw/m/DatePicker.ts';
import { DynamicDateRange } from '../../../../src/kaw/m/DynamicDateRange.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Select } from '../../../../src/kaw/m/Select.ts';
import { TimePicker } from '../../../../src/kaw/m/TimePicker.ts';
import isDisplayed from '../../../../src/kaw/ui/dom/isDisplayed.ts';
import { key } from '../../../support/gestures.ts';
import { itemsOf, settle } from '../fields/fields.ts';
import { show } from '../popups/page.ts';
import './pickers.ts';

// Factories rather than fields, because each test needs a fresh field for either way of locking.
it.each([
  ['DatePicker', () => new DatePicker()],
  ['TimePicker', () => new TimePicker()],
  ['DynamicDateRange', () => new DynamicDateRange()],
  ['ComboBox', () => new ComboBox({ items: itemsOf('Rome', 'Oslo') })],
  ['Select', () => new Select({ items: itemsOf('Rome', 'Oslo') })],
  ['Input', () => new Input({ showSuggestion: true, suggestionItems: itemsOf('Rome', 'Oslo') })],
] as const)('%s closes what it has opened', async (_, create) => {
  for (const lock of ['setEnabled', 'setEditable'] as const) {
    const field = await show(create());
    // Counts anew at each call, and only popovers that are displayed, so one that is merely left
    // hidden in the document counts as closed.
    const popups = () =>
      [...document.querySelectorAll('.kawMPopover')].filter((each) => isDisplayed(each)).length;
    field.focus();
    // The suggestions of an Input are opened by a call, the pickers of the other fields by F4.
    if (field instanceof Input) {
      field.showItems();
    } else {
      key('F4');
    }
    await settle();
    // Without this check the zero below would also pass for a picker that never opened.
    expect(popups()).toBe(1);
    field[lock](false);
    await settle();
    expect(popups()).toBe(0);
    // Removes the field before the next round puts its own on the page.
    field.destroy();
  }
});

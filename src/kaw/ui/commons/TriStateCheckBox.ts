/*
 * Adds a mixed state to a check box. The property `selectionState` holds the state, and two
 * overrides tie it to the base class: `_toggle` moves it on and reports it, and `_getMark`
 * translates it into a mark.
 */
import { CheckBox } from '../../m/CheckBox.ts';
import CheckBoxRenderer from '../../m/CheckBoxRenderer.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import type { TriStateCheckBoxState } from './library.ts';
import './library.ts';

/** A box for several things at once, which differ while it is mixed. A press makes them the same. */
export class TriStateCheckBox extends CheckBox {
  static {
    declareClass(this, 'kaw.ui.commons.TriStateCheckBox', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          selectionState: {
            type: 'kaw.ui.commons.TriStateCheckBoxState',
            group: 'Data',
            defaultValue: 'Unchecked',
          },
        },
        events: {
          /** The user has changed the state. */
          change: {
            parameters: { selectionState: { type: 'kaw.ui.commons.TriStateCheckBoxState' } },
          },
        },
      },
      renderer: CheckBoxRenderer,
    });
  }

  constructor(...args: Arguments<TriStateCheckBox>) {
    super(...args);
  }

  override _toggle(): void {
    // Unchecked and Mixed both become Checked, and Checked becomes Unchecked. Toggling therefore
    // never leads to Mixed; that has to be set through the property.
    const selectionState: TriStateCheckBoxState =
      this.getSelectionState() === 'Checked' ? 'Unchecked' : 'Checked';
    // Set before the event is fired, so that a handler that reads the property finds the new
    // state.
    this.setSelectionState(selectionState);
    this.fireChange({ selectionState });
  }

  override _getMark(): boolean | 'mixed' {
    const state = this.getSelectionState();
    // The marks match the values of `aria-checked`: true, false and mixed.
    return state === 'Mixed' ? 'mixed' : state === 'Checked';
  }
}
export default TriStateCheckBox;

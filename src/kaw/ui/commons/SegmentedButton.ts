/*
 * Lets the user pick one of several toggle buttons. A press on any button added with `addButton`
 * leads to `setSelectedButton`, which stores the choice as an association and then sets the
 * pressed state of all buttons from it. The association is what counts; the pressed states follow
 * it.
 */
import type { ToggleButton } from '../../m/ToggleButton.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import './library.ts';
import SegmentedButtonRenderer from './SegmentedButtonRenderer.ts';

/** Buttons in a row, of which the last one that was pressed stays down. */
export class SegmentedButton extends Control {
  static {
    const button = { type: 'kaw.m.ToggleButton' };
    declareClass(this, 'kaw.ui.commons.SegmentedButton', {
      metadata: {
        library: 'kaw.ui.commons',
        defaultAggregation: 'buttons',
        aggregations: { buttons: { ...button, multiple: true, singularName: 'button' } },
        associations: { selectedButton: { ...button, multiple: false } },
      },
      renderer: SegmentedButtonRenderer,
    });
  }

  constructor(...args: Arguments<SegmentedButton>) {
    super(...args);
  }

  addButton(button: ToggleButton): this {
    // A second press on the selected button comes here too and sets it to pressed again, so it
    // does not go up.
    button.attachPress(() => this.setSelectedButton(button));
    // The selection can be an id that was set before its button was added; the loop in
    // `setSelectedButton` could not reach that button then.
    if (button.getId() === this.getSelectedButton()) {
      button.setPressed(true);
    }
    return this.addAggregation('buttons', button);
  }

  /** The button or its id. */
  setSelectedButton(button: ToggleButton | string | null | undefined): this {
    // This comes before the loop, which reads the new selection back as an id, whichever form was
    // passed.
    this.setAssociation('selectedButton', button ?? null, true);
    for (const each of this.getButtons()) {
      each.setPressed(each.getId() === this.getSelectedButton());
    }
    return this;
  }
}
export default SegmentedButton;

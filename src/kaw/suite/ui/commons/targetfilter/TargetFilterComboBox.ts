/*
 * Extends the combo box by a property for the side on which its list of suggestions opens, and
 * hands it to the popover when that is created.
 */
import { ComboBox } from '../../../../m/ComboBox.ts';
import type { SuggestionsPopover } from '../../../../m/SuggestionsPopover.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import '../library.ts';

/** Chooses the column of a quadrant. Its list opens away from the middle of the circle. */
export class TargetFilterComboBox extends ComboBox {
  static {
    declareClass(this, 'kaw.suite.ui.commons.targetfilter.TargetFilterComboBox', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          popoverPlacement: { type: 'kaw.m.PlacementType', defaultValue: 'VerticalPreferedBottom' },
        },
      },
      renderer: 'kaw.m.ComboBoxRenderer',
    });
  }

  constructor(...args: Arguments<TargetFilterComboBox>) {
    super(...args);
  }

  override _createSuggestionsPopover(): SuggestionsPopover {
    const popover = super._createSuggestionsPopover();
    // Read once, when the popover is created: a placement set later doesn't reach a popover that
    // exists already. The quadrant sets it along with its index.
    popover.getPopover().applySettings({ placement: this.getPopoverPlacement() });
    return popover;
  }
}
export default TargetFilterComboBox;

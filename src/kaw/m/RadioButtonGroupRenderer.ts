/*
 * Draws the group as a radiogroup element with its visible buttons, either directly inside it or
 * wrapped in column elements. The order of the buttons and the number of columns come from the
 * group, whose key navigation relies on the same layout.
 */
import Localization from '../base/i18n/Localization.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { RadioButtonGroup } from './RadioButtonGroup.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

const RadioButtonGroupRenderer = {
  apiVersion: 2,

  /** The buttons are dealt out over the columns. */
  render(rm: RendererInterface, group: RadioButtonGroup): void {
    if (!group._hasHadButtons) {
      return;
    }
    const buttons = group._getVisibleButtons();
    const columns = group._getColumnCount();
    // With as many columns as buttons a single row is enough, so three buttons in three columns
    // need no wrappers.
    const hasColumnElements = columns > 1 && columns !== buttons.length;

    rm.openStart('div', group).class('kawMRbG').style('width', group.getWidth());
    if (columns > 1) {
      rm.class(hasColumnElements ? 'kawMRbGTab' : 'kawMRbG1Row');
    }
    writeTooltip(rm, group);
    if (!Localization.getRTL()) {
      writeDirection(rm, group.getTextDirection());
    }
    rm.accessibilityState(group, { role: 'radiogroup' }).openEnd();

    for (let column = 0; column < columns; column += 1) {
      if (hasColumnElements) {
        rm.openStart('div').class('kawMRbGCol').openEnd();
      }
      // Stepping by the column count fills the rows from left to right: five buttons in two
      // columns give 0, 2, 4 and then 1, 3.
      for (let index = column; index < buttons.length; index += columns) {
        rm.renderControl(buttons[index]);
      }
      if (hasColumnElements) {
        rm.close('div');
      }
    }
    rm.close('div');
  },
};

export default RadioButtonGroupRenderer;

/** The items of an object card that show numbers, a status or a rating. */
import { Text } from '../../../../m/Text.ts';
import { VBox } from '../../../../m/VBox.ts';
import type { Control } from '../../../core/Control.ts';
import applyManifestValues from '../../util/applyManifestValues.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import type { ObjectItem } from './sections.ts';

/**
 * The methods leave out the item's visibility and tooltip, because `createValue` sets these on
 * whatever control they return. For numbers that is the outer box, so the details below the
 * indicators are hidden along with them.
 */
const indicatorItems = {
  numbers({ mainIndicator, sideIndicators, details }: ObjectItem): Control {
    const Indicators = kaw.ui.requireSync('kaw/f/cards/NumericIndicators');
    const SideIndicator = kaw.ui.requireSync('kaw/f/cards/NumericSideIndicator');
    const indicators = applyManifestValues(new Indicators(), {
      number: mainIndicator?.number,
      numberSize: mainIndicator?.size,
      scale: mainIndicator?.unit,
      trend: mainIndicator?.trend,
      state: mainIndicator?.state,
    });
    // Side indicators are optional: null or a missing list adds none.
    for (const { title, number, unit, state } of sideIndicators ?? []) {
      const values = { title, number, unit, state };
      indicators.addSideIndicator(applyManifestValues(new SideIndicator(), values));
    }

    const box = new VBox({ items: [indicators.addStyleClass('kawUiIntOCNumericIndicators')] });
    // Without details no text is added, so the box holds just the indicators.
    if (details) {
      const text = new Text({ maxLines: 1 }).addStyleClass('kawUiIntOCNumericIndicatorsDetails');
      box.addItem(applyManifestValues(text, { text: details }));
    }
    return box;
  },

  status({ value, state, showStateIcon, customStateIcon }: ObjectItem): Control {
    const Status = kaw.ui.requireSync('kaw/ui/integration/controls/ObjectStatus');
    const values = { text: value, state, showStateIcon, icon: customStateIcon };
    return applyManifestValues(new Status(), values);
  },

  rating({ value, maxValue, visualMode }: ObjectItem): Control {
    const Rating = kaw.ui.requireSync('kaw/m/RatingIndicator');
    // Both the maximum and the value may arrive as texts, so both go through `readDecimal`.
    return applyManifestValues(new Rating({ displayOnly: true }), {
      maxValue: BindingHelper.formattedProperty(maxValue, readDecimal),
      visualMode,
      value: BindingHelper.formattedProperty(value, readDecimal),
    });
  },
};

export default indicatorItems;

/** Services write decimals as texts, which a rating would take for no stars. */
function readDecimal(value: unknown): unknown {
  // "4.5" becomes 4.5, while "abc" stays as it is. A blank text is kept out by `trim`, since
  // `Number(' ')` would give 0. Values that aren't texts, such as 4 or null, take the NaN path and
  // are returned unchanged.
  const number = typeof value === 'string' && value.trim() ? Number(value) : Number.NaN;
  return Number.isNaN(number) ? value : number;
}

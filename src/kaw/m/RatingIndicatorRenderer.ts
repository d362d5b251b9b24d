/*
 * Draws the rating as a row of star icons and describes it to assistive technology as a slider, or
 * as an image if it is for display only. The stars follow the rounded value that the control also
 * uses for its key steps, and each carries the number that a tap on it selects.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { RatingIndicator } from './RatingIndicator.ts';
import getText from './shared/getText.ts';
import nameBesideLabels from './shared/nameBesideLabels.ts';
import writeTooltip from './shared/writeTooltip.ts';

/** The maximum may come from data, and be any number. */
const MAX_STARS = 100;

const RatingIndicatorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, rating: RatingIndicator): void {
    const value = rating._getShownValue();

    rm.openStart('div', rating).class('kawMRI').style('font-size', rating.getIconSize());
    rm.class(rating.getEnabled() ? '' : 'kawMRIDisabled');
    rm.class(rating.getDisplayOnly() ? 'kawMRIDisplayOnly' : '');
    if (rating._isFocusable()) {
      rm.attr('tabindex', 0);
    }
    writeTooltip(rm, rating);
    writeAccessibility(rm, rating);
    rm.openEnd();
    // The cap limits what is drawn; the slider's `valuemax` still reports the full maximum.
    for (let star = 1; star <= Math.min(rating.getMaxValue(), MAX_STARS); star++) {
      // With a value of 3.5, stars 1 to 4 count as filled, and the fourth also gets the half class
      // because 4 is above 3.5.
      const isFilled = star - 1 < value;
      // `RatingIndicator.ontap` reads `data-rating` to learn which star was hit. The stars are
      // hidden from screen readers, as the outer element already states the value.
      rm.openStart('span').attr('data-rating', star).attr('aria-hidden', true);
      rm.class(isFilled ? 'kawMRIIconSel' : 'kawMRIIconUnsel');
      rm.class(isFilled && star > value ? 'kawMRIIconHalf' : '').openEnd();
      rm.icon(isFilled ? 'kaw-icon://favorite' : 'kaw-icon://unfavorite', null, { title: null });
      rm.close('span');
    }
    rm.close('div');
  },
};

export default RatingIndicatorRenderer;

function writeAccessibility(rm: RendererInterface, rating: RatingIndicator): void {
  const roledescription = getText('ACC_CTR_TYPE_RATING');
  // An image has no value attributes, so the value text goes into its label instead.
  if (rating.getDisplayOnly()) {
    rm.accessibilityState(rating, {
      role: 'img',
      roledescription,
      label: rating._getValueText(),
      labelledby: nameBesideLabels(rating),
      readonly: null,
    });
    return;
  }
  rm.accessibilityState(rating, {
    role: 'slider',
    roledescription,
    valuemin: 0,
    valuemax: rating.getMaxValue(),
    valuenow: rating._getShownValue(),
    valuetext: rating._getValueText(),
  });
}

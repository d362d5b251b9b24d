/*
 * Writes a numeric content as a root around a value block, which holds the icon, the number and,
 * if there is a trend or a scale, the indicator block. Number and scale come from one formatted
 * value or from two properties, and the number is cut before its length decides on a class.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { NumericContent } from './NumericContent.ts';
import writeTooltip from './shared/writeTooltip.ts';
import cutValue from './tile/cutValue.ts';
import lengthClass from './tile/lengthClass.ts';

const NumericContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, content: NumericContent): void {
    const { fontClass, maxLength } = content._getMaxDigitsData();
    // In formatter mode the `scale` property is ignored, because the value brings its own.
    const { value, scale } = content.getFormatterValue()
      ? content._parseFormattedValue(content.getValue())
      : { value: content.getValue(), scale: content.getScale() };
    const shown = cutValue(value, content.getTruncateValueTo(), maxLength);
    const hasTrend = content.getIndicator() !== 'None';

    rm.openStart('div', content).class('kawMNC').class(content.getState());
    rm.class(content.getWithMargin() ? '' : 'WithoutMargin');
    rm.class(content.getAnimateTextChange() ? 'kawMNCAnimation' : '');
    rm.accessibilityState({ role: 'img', label: content.getAltText() });
    writeTooltip(rm, content);
    rm.openEnd();

    rm.openStart('div', content.getId('value')).class('kawMNCValue').class(content.getValueColor());
    rm.openEnd().renderControl(content._getIcon());
    rm.openStart('span', content.getId('value-inner')).class(fontClass);
    // The length class depends on number and scale together, since both share the block's width.
    rm.class(lengthClass(shown + scale)).openEnd();
    rm.text(shown || (content.getNullifyValue() ? '0' : ''));
    rm.close('span');

    if (hasTrend || scale) {
      rm.openStart('div', content.getId('indicator')).class('kawMNCIndScale').openEnd();
      // The control keeps its trend icon after a return to `None`, so the field alone doesn't tell
      // whether to show it.
      rm.renderControl(hasTrend ? content._oIndicatorIcon : null);
      rm.openStart('div', content.getId('scale'))
        .class('kawMNCScale')
        .openEnd()
        .text(scale)
        .close('div');
      rm.close('div');
    }
    // Closes the value block, then the root.
    rm.close('div').close('div');
  },
};

export default NumericContentRenderer;

import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { NumericContent } from './NumericContent.ts';
import writeTooltip from './shared/writeTooltip.ts';

const NumericContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, content: NumericContent): void {
    const { fontClass, maxLength } = content._getMaxDigitsData();
    const { value, scale } = content.getFormatterValue()
      ? content._parseFormattedValue(content.getValue())
      : { value: content.getValue(), scale: content.getScale() };
    const hasTrend = content.getIndicator() !== 'None';

    rm.openStart('div', content).class('kawMNC').class(content.getState());
    rm.class(content.getWithMargin() ? '' : 'WithoutMargin');
    rm.class(content.getAnimateTextChange() ? 'kawMNCAnimation' : '');
    rm.accessibilityState({ role: 'img', label: content.getAltText() });
    writeTooltip(rm, content);
    rm.openEnd();

    rm.openStart('div', content.getId('value')).class('kawMNCValue').class(content.getValueColor());
    rm.openEnd().renderControl(content._getIcon());
    rm.openStart('span', content.getId('value-inner')).class(fontClass).openEnd();
    rm.text(
      cut(value, content.getTruncateValueTo() || maxLength) ||
        (content.getNullifyValue() ? '0' : ''),
    );
    rm.close('span');

    if (hasTrend || scale) {
      rm.openStart('div', content.getId('indicator')).class('kawMNCIndScale').openEnd();
      rm.renderControl(hasTrend ? content._oIndicatorIcon : null);
      rm.openStart('div', content.getId('scale'))
        .class('kawMNCScale')
        .openEnd()
        .text(scale)
        .close('div');
      rm.close('div');
    }
    rm.close('div').close('div');
  },
};

/** A number that is cut does not end in a separator. */
function cut(value: string, length: number): string {
  return value.length > length ? value.slice(0, length).replace(/[.,]$/, '') : value;
}

export default NumericContentRenderer;

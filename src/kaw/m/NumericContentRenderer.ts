import Formatting from '../base/i18n/Formatting.ts';
import { Locale } from '../ui/core/Locale.ts';
import { LocaleData } from '../ui/core/LocaleData.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { NumericContent } from './NumericContent.ts';
import writeTooltip from './shared/writeTooltip.ts';

/** More characters than this have no room in a tile unless they are smaller. */
const LONG = 7;

const NumericContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, content: NumericContent): void {
    const { fontClass, maxLength } = content._getMaxDigitsData();
    const { value, scale } = content.getFormatterValue()
      ? content._parseFormattedValue(content.getValue())
      : { value: content.getValue(), scale: content.getScale() };
    const shown = cut(
      value,
      content.getTruncateValueTo() || Math.max(maxLength, lengthWithoutDecimals(value)),
    );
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
    rm.class(shown.length > LONG ? 'kawMNCLong' : '').openEnd();
    rm.text(shown || (content.getNullifyValue() ? '0' : ''));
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

/** Without its last digits, 4,200 would be another number. */
function lengthWithoutDecimals(value: string): number {
  const localeData = LocaleData.getInstance(new Locale(Formatting.getLanguageTag()));
  const end = value.indexOf(localeData.getNumberSymbol('decimal'));
  return end < 0 ? value.length : end;
}

/** A number that is cut does not end in a separator. */
function cut(value: string, length: number): string {
  return value.length > length ? value.slice(0, length).replace(/[.,]$/, '') : value;
}

export default NumericContentRenderer;

/*
 * Turns the pixel size of data labels into extra length for a value axis. The settings are read
 * first, and the work ends early when labels are hidden or the axis may not grow. Otherwise a
 * measuring function is prepared for the feed, with totals measured on stacked charts and single
 * labels on the others. It is applied to the ends of the domain, and ValueScaleUtil derives the
 * new domain from the resulting boxes and the range.
 */
import FormatManager from '../../../framework/common/format/FormatManager.ts';
import UnitFormat from '../../../framework/common/format/UnitFormat.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import metrics from '../../layout/metrics.ts';
import ValueScaleUtil from '../../scales/ValueScaleUtil.ts';
import type { ChartData, ValueFeed } from '../../views/ChartData.ts';
import type { Size } from '../contracts.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';
import type XYPlotArea from './XYPlotArea.ts';

interface LabelSettings {
  visible?: boolean;
  showTotal?: boolean;
  formatString?: string | null;
  unitFormatType?: string | null;
  style?: TextStyle;
}

/**
 * The domain of a value feed, stretched so that the data labels fit beyond the outermost marks; nothing
 * where no room is needed or the range is fixed. Only the labels of the domain's ends are measured.
 */
function domainWithLabelRoom(
  area: XYPlotArea,
  data: ChartData,
  feed: ValueFeed,
  range: number[],
): number[] | undefined {
  const properties = area._properties.origin.proxy('plotArea');
  const scale = area._sourceScale(feed);
  const isFixed = properties.get(
    `${feed === 'valueAxis2' ? 'secondary' : 'primary'}Scale.fixedRange`,
  );
  const isShown = properties.get(
    area._isStackedChart() ? 'dataLabel.showTotal' : 'dataLabel.visible',
  );

  // Of the scale's own fixed ends just the upper one, at index 1, rules out stretching; a fixed
  // lower end alone does not.
  if (!isShown || isFixed || scale.getDomainFixed()[1]) {
    return undefined;
  }
  const [lower, upper] = scale.getDomain();
  const boxOf = labelMeasure(area, data, feed, properties.get<LabelSettings>('dataLabel'));

  // An end gets a box only on its own side of zero: a domain of 0 to 80 asks for room above 80
  // alone, one of -20 to 80 at both ends.
  return ValueScaleUtil.extendDomainForDataLabel(
    [lower, upper],
    range,
    [lower < 0 ? boxOf(lower) : undefined, upper > 0 ? boxOf(upper) : undefined],
    area._isHorizontal(),
  );
}

function labelMeasure(
  area: XYPlotArea,
  data: ChartData,
  feed: ValueFeed,
  { formatString, unitFormatType, style = {} }: LabelSettings,
): (value: number) => Size {
  const [field] = data[feed]?.metaData ?? [];
  // An empty pattern in the settings counts as none, so the field's own one applies.
  const format = formatString || field?.formatString;
  const { LABEL_MARGIN, HORIZONTAL_LABEL_MARGIN } = metrics.PLOT;
  const measure = (text: string) =>
    TextUtils.fastMeasure(
      text,
      style.fontSize,
      style.fontWeight,
      style.fontFamily,
      null,
      style.fontStyle,
    );

  // totals; above a column only their height counts, which no pattern changes
  if (area._isStackedChart()) {
    const pattern = area._isHorizontal()
      ? FormatManager.getFirstFormatPattern(format, { key: field?.id })
      : null;
    const options = { decimalFormatString: FormatManager.getDecimalFormatString('dataLabel') };
    return (value) =>
      measure(
        String(
          UnitFormat.format(NumberUtils.preciseSimple(value), pattern, unitFormatType, options),
        ),
      );
  }

  return (value) => {
    // Where the plot gives no label size, the letter M in the label's style stands in for it.
    const { width, height } = area._plot.getLabelSize?.(data, value, format, feed) ?? measure('M');
    return {
      width: width + (area._isHorizontal() ? HORIZONTAL_LABEL_MARGIN : LABEL_MARGIN),
      height: height + LABEL_MARGIN,
    };
  };
}

export default domainWithLabelRoom;

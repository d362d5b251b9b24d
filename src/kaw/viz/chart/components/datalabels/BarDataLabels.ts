/*
 * Places, shortens and filters the labels of horizontal bars. _computeDataLabelPosition notes on
 * each point whether its label went inside or outside, and truncateText and hideConditional read
 * that note, so placement has to come before both. The static getLabelSize builds its text
 * straight from the chart data, with the same wording and gap, so it needs no drawn label.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import metrics from '../../layout/metrics.ts';
import type { ChartData, ValueItem } from '../../views/ChartData.ts';
import type { Point, Size } from '../contracts.ts';
import TextUtils from '../util/TextUtils.ts';
import buildDataLabelText, { type Wording } from './buildDataLabelText.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { DataLabelSettings, LabelInfo } from './types.ts';

const NAME_SEPARATOR = ' / ';
const VALUE_SEPARATOR = ' ';
const ELLIPSIS = '...';

const wording: Wording = {
  // For valueAndColor the names come first, as in "A / B 12"; truncateText cuts the text at the
  // length of the names and depends on this order.
  getTypes: (type) =>
    type === 'valueAndColor' ? ['color', 'value'] : [type === 'color' ? 'color' : 'value'],
  mergeDataLabels: (texts) => texts.filter(Boolean).join(VALUE_SEPARATOR),
};

/** The labels of lying bars, which may name the members of their colour. */
export class BarDataLabels extends DataLabels {
  /** Between the end of a bar and its label, and on each side of a label within the bar. */
  static readonly labelOffset = metrics.DATALABEL.BAR_OFFSET;

  override readonly _horizontal = true;
  override readonly _wording = wording;
  override _ignoreEmptyDataLabel = true;

  /** The room that the label of the bar with this value takes; none where there is no such bar. */
  static getLabelSize(
    data: ChartData,
    value: number,
    properties: PropertyManager,
    format: unknown,
    feed = 'valueAxis',
  ): Size {
    // The first match over all series wins. Without the null check an empty item would pass for a
    // bar of value 0, because Number(null) is 0.
    const item = data.series
      ?.flat()
      .find((one) => one?.[feed] != null && Number(one[feed]) === value);
    if (!item) {
      return { width: 0, height: 0 };
    }
    const key = item.dp?.context().measureNames;
    const field = (data[feed] as ValueItem | undefined)?.metaData.find(({ id }) => id === key);
    const { type, unitFormatType, style } = properties.get<DataLabelSettings>('plotArea.dataLabel');
    const text = buildDataLabelText(
      { key, value, unit: field?.unit },
      { wording, type, format, unitFormatType, colorText: colorTextOf(item, data) },
    );
    const { fontSize, fontWeight, fontFamily, fontStyle } = style ?? {};
    const box = TextUtils.fastMeasure(text, fontSize, fontWeight, fontFamily, null, fontStyle);

    return { width: box.width + BarDataLabels.labelOffset, height: box.height };
  }

  override _getDataLabelInfo(point: DrawnPoint): LabelInfo {
    return { ...super._getDataLabelInfo(point), colorLegendData: point.data.colorLegendData };
  }

  override _getColorText({ colorLegendData }: LabelInfo): string | undefined {
    return colorLegendData?.join(NAME_SEPARATOR);
  }

  /** Notes on the bar where its label went. */
  override _computeDataLabelPosition({ dataPoint, box, value }: Label): Point {
    const gap = BarDataLabels.labelOffset;
    const { box: bar, data } = dataPoint;
    const { position } = this._settings;
    const { width } = this._getPlotSize();
    const direction = this._directionOf(value);
    const { x, y } = Placement.at(direction < 0 ? 'left' : 'right', bar, box, gap);
    // Moves the label back over the bar's end by its width and a gap on either side of that end:
    // 40 wide with a gap of 5 makes 50 pixels.
    const within = x - direction * (box.width + 2 * gap);

    data.dataLabelLocation = position === 'inside' ? 'inside' : 'outside';
    if (!value) {
      return x > width ? Placement.at('left', bar, box, gap) : { x, y };
    }
    if (position === 'inside') {
      return { x: within, y };
    }
    // Under outsideFirst the label stays outside while it ends within the plot's width or, for a
    // leftward bar, starts at 0 or later. Other settings skip this test.
    if (position !== 'outsideFirst' || (direction > 0 ? x + box.width <= width : x >= 0)) {
      return { x, y };
    }
    const beyondZero = Placement.at('right', bar, box, gap);
    // A leftward bar too narrow for the label and both gaps, such as 30 against 50, sends it past
    // the bar's right end if the plot has room there. The note then stays "outside", so the label
    // is neither shortened nor dropped for its width.
    if (direction < 0 && box.width + 2 * gap > bar.width && beyondZero.x + box.width <= width) {
      return beyondZero;
    }
    data.dataLabelLocation = 'inside';
    return { x: within, y };
  }

  /** A label may be higher than its bar and still count as on it. */
  override isDataLabelOutOfDataPoint({ dataPoint: { box }, bounds }: Label): boolean {
    return !Placement.contains({ ...box, y: box.y - box.height, height: 3 * box.height }, bounds);
  }

  /** Only the names are ever shortened, and not below their first letter. */
  override truncateText(labels: Label[]): void {
    const { type } = this._settings;
    if (type !== 'color' && type !== 'valueAndColor') {
      return;
    }
    const options = { reverseDots: this._runtime.envManager().reverseDots() };

    for (const label of labels.filter((one) => isInside(one) && isTooWide(one) && !one.content)) {
      const names = this._getColorText(label.info);
      if (!names) {
        continue;
      }
      const tail = label.text.slice(names.length);
      const [first] = names;

      if (label.measure(first + ELLIPSIS + tail).width < roomOf(label)) {
        // The separator and the value keep their full width: in a room of 90 with a tail of 30,
        // the names get 60.
        const room = roomOf(label) - label.measure(tail).width;
        label.shorten(TextUtils.ellipsis(names, null, room, label.style.cssString, options) + tail);
        // Shortening changes the width, so the label has to be set against the bar's end anew.
        label.translation = this._forceInner(
          againstEnd(label, this._directionOf(label.value)),
          label,
        );
      }
    }
  }

  /** Over bars side by side, a number is read as that of the longest. */
  override _compare(a: Label, b: Label): number {
    return super._compare(a, b) || this._compareLengths(a, b);
  }

  override hideConditional(labels: Label[], points: DrawnPoint[]): Label[] {
    // Labels outside pass untested. One inside that is still too wide, or higher than its bar, is
    // dropped before the inherited checks see it; an exact fit stays.
    const fits = (label: Label) =>
      !isInside(label) || (!isTooWide(label) && label.box.height <= label.dataPoint.box.height);

    return super.hideConditional(labels.filter(fits), points);
  }
}

function isInside({ dataPoint }: Label): boolean {
  return dataPoint.data.dataLabelLocation === 'inside';
}

function roomOf({ dataPoint }: Label): number {
  return dataPoint.box.width - 2 * BarDataLabels.labelOffset;
}

function isTooWide(label: Label): boolean {
  return label.box.width > roomOf(label);
}

function againstEnd({ dataPoint, box }: Label, direction: number): Point {
  // The negative gap pulls the label inwards: 40 wide with an offset of 5 gives -45, which leaves
  // 5 pixels to the bar's end.
  const gap = -box.width - BarDataLabels.labelOffset;
  return Placement.at(direction < 0 ? 'left' : 'right', dataPoint.box, box, gap);
}

/** The names that the plot will note on the bar, which is not drawn yet. */
function colorTextOf({ color, color2 }: SeriesItem, data: ChartData): string {
  const { metaData = [], rowArray } = (color2 ? data.color2 : data.color) ?? {};
  const { mndIndex } = DataUtils.checkMndStatus(metaData, rowArray);
  // Metadata and values are filtered by the same index, so each remaining value still meets its
  // own field.
  const isTelling = (_: unknown, index: number) => index !== mndIndex;
  const textsOf = DataUtils.getDisplayTextsConverter(metaData.filter(isTelling));

  return textsOf((color2 ?? color)?.filter(isTelling)).join(NAME_SEPARATOR);
}

export default BarDataLabels;

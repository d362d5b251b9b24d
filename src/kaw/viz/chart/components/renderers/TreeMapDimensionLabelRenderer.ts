import Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import metrics from '../../layout/metrics.ts';
import AxisText from '../axis/renderer/AxisText.ts';
import type { Size } from '../contracts.ts';
import type { TreeItem } from '../plots/treemap/DataHandler.ts';
import CellNames, { type ValueLook } from '../util/CellNames.ts';
import StyleUtils, { type TextStyle } from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';

export interface ItemNameRequest extends ValueLook {
  data: TreeItem;
  /** The fill of the item. */
  background: string | null | undefined;
  styles: TextStyle;
  isLeafItem: boolean;
  /** "topleft", or anything else for the middle. */
  labelPosition: string | undefined;
  borderWidth: number;
  textAnchor: string;
  ellipsisOptions: { reverseDots: boolean };
}

const { LEFT_PADDING, TOP_PADDING } = metrics.TREEMAP;
const LEAF = 'v-treemapdatalabel v-dimensionlabel v-treemapdimensionlabel';
const GROUP = 'v-dimensionlabel v-treemapdimensionlabel v-nonLeafDimensionLabel';
/** On light bands, from the level above the leaves upwards; the higher ones are darker. */
const GROUP_COLORS = ['#464646', '#595959'];

/** Writes the name of a tree map's item, from the item's upper left corner. */
const TreeMapDimensionLabelRenderer = {
  /** Nothing where not even the beginning of the name fits. */
  renderer(request: ItemNameRequest): SVGTextElement | null {
    const { data, styles, isLeafItem, textAnchor } = request;
    // all texts are as high, and to measure each would take seconds where there are thousands
    const { height } = AxisText.measure('M', styles);
    if (!data.showLabel || height > data.height) {
      return null;
    }
    const label = Selection.create('text', {
      class: isLeafItem ? LEAF : GROUP,
      ...AxisText.attributes(styles, colorOf(request)),
      stroke: 'none',
      'fill-opacity': 1,
      'aria-hidden': true,
      'text-anchor': textAnchor,
    });
    const { text, realLength } = TextUtils.ellipsis(
      data.label,
      label.node,
      widthLimitOf(request),
      StyleUtils.convertToCss(styles),
      { ...request.ellipsisOptions, dropsStumps: true, needRealLength: true },
    );
    const x = isTopLeft(request) ? indentOf(request) : (data.width - realLength) / 2;
    const y = AxisText.baseline(topOf(request, height) + height / 2, styles);

    return text ? label.attrs(NumberUtils.preciseObject({ x, y })).node : null;
  },

  getPreferedSize({ minLabel, styles }: { minLabel: string; styles: TextStyle }): Size {
    return AxisText.measure(minLabel, styles);
  },
};

function isTopLeft({ labelPosition }: ItemNameRequest): boolean {
  return labelPosition === 'topleft';
}

function levelsBelow({ data }: ItemNameRequest): number {
  return data.levelNum - data.level - 1;
}

/** The name of a group lines up with that of its first leaf. */
function indentOf(request: ItemNameRequest): number {
  return LEFT_PADDING + (levelsBelow(request) * request.borderWidth) / 2;
}

/** A narrow item gives up the padding on the right. */
function widthLimitOf(request: ItemNameRequest): number {
  const { data, styles } = request;
  if (!isTopLeft(request)) {
    return data.width;
  }
  const padded = data.width - 2 * indentOf(request);
  return padded > AxisText.measure('M...', styles).width ? padded : data.width - indentOf(request);
}

/** In the corner of a low leaf the name moves up, to leave room for the value beneath it. */
function topOf(request: ItemNameRequest, height: number): number {
  const { data, isLeafItem, dataLabelVisible } = request;
  if (!isLeafItem) {
    return TOP_PADDING;
  }
  const spare = data.height - (dataLabelVisible ? 2 : 1) * height;
  return isTopLeft(request)
    ? NumberUtils.valueInRange(spare, [0, TOP_PADDING])
    : (data.height - height) / 2;
}

function colorOf(request: ItemNameRequest): string {
  const { styles, background, isLeafItem } = request;
  if (isLeafItem || styles.color) {
    return CellNames.colorOf(styles, background, request);
  }
  const isOnLight = ColorUtils.getDataLabelColor(background) === '#000000';
  return isOnLight ? (GROUP_COLORS[levelsBelow(request) - 1] ?? GROUP_COLORS[0]) : 'white';
}

export default TreeMapDimensionLabelRenderer;

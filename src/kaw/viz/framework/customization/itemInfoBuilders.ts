import type { LabelConfig } from '../../chart/components/axis/renderer/LabelRenderer.ts';
import type { LabelRenderer } from '../../chart/components/datalabels/types.ts';
import type { WrapperConfig } from '../../chart/components/plots/types.ts';
import CustomRendererTypes from './constants/CustomRendererTypes.ts';

/** What a component passes to its renderer. */
export type ItemConfig = WrapperConfig | LabelConfig | Parameters<LabelRenderer>[0];

/** A bar is drawn from the origin to the right and downwards, a marker around the origin. */
export type MarkerInfo = ReturnType<typeof markerInfo>;
/** It is drawn at its point, which lies half way up the text at the end that `align` names. */
export type CategoryLabelInfo = ReturnType<typeof categoryLabelInfo>;
/** It may be drawn anywhere: the chart measures and places it. */
export type DataLabelInfo = ReturnType<typeof dataLabelInfo>;
export type ItemInfo = MarkerInfo | CategoryLabelInfo | DataLabelInfo;

/** By renderer type: what a custom renderer is told of the item that it draws. It owns the record. */
const itemInfoBuilders = new Map<string, (config: never) => ItemInfo>([
  [CustomRendererTypes.PLOTAREA_MARKERRENDERER, markerInfo],
  ['plotArea.line.marker', markerInfo],
  [CustomRendererTypes.CATEGORYAXIS_LABELRENDERER, categoryLabelInfo],
  [CustomRendererTypes.PLOTAREA_DATALABEL_RENDERER, dataLabelInfo],
]);

function markerInfo({ graphic, data, horizontal = false }: WrapperConfig) {
  const { width, height, fill, shape, d: path } = graphic;
  return { width, height, color: fill ?? data.color, shape, path, horizontal };
}

function categoryLabelInfo(config: LabelConfig) {
  const { text, x, y, align, layer, position, rotated, rotationAngle, maxLength } = config;
  const place = { x, y, ...config.size, align, maxLength, position, layer };
  return {
    text,
    styles: { ...config.styles },
    ...place,
    rotationAngle: rotated ? rotationAngle : 0,
  };
}

function dataLabelInfo(config: Parameters<LabelRenderer>[0]) {
  const { text, val: value, horizontal, dataPointWidth, dataPointHeight } = config;
  return { text, value, styles: { ...config.styles }, horizontal, dataPointWidth, dataPointHeight };
}

export default itemInfoBuilders;

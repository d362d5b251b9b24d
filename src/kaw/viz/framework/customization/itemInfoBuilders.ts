import type { Size } from '../../../ui/dom/Geometry.ts';
import type { DataContext } from '../chartmodel/types.ts';
import CustomRendererTypes from './constants/CustomRendererTypes.ts';

/** What a component passes to its renderer, as far as custom renderers are told of it. */
export type ItemConfig = MarkerConfig | CategoryLabelConfig | DataLabelConfig;

interface Item {
  ctx?: DataContext | string | null;
}

interface MarkerConfig extends Item {
  graphic: Size & { fill?: string | null; shape?: string; d?: string };
  data: { color?: string | null };
  horizontal?: boolean;
}

interface CategoryLabelConfig extends Item {
  x: number;
  y: number;
  text: string;
  styles: object;
  size: Size;
  align: 'start' | 'middle' | 'end';
  maxLength: number;
  position: string;
  layer: number;
  rotated: boolean;
  rotationAngle: number;
}

interface DataLabelConfig extends Item {
  text: string;
  val: unknown;
  styles: object;
  horizontal: boolean;
  dataPointWidth: number;
  dataPointHeight: number;
}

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

function markerInfo({ graphic, data, horizontal = false }: MarkerConfig) {
  const { width, height, fill, shape, d: path } = graphic;
  return { width, height, color: fill ?? data.color, shape, path, horizontal };
}

function categoryLabelInfo(config: CategoryLabelConfig) {
  const { text, x, y, align, layer, position, rotated, rotationAngle, maxLength } = config;
  const place = { x, y, ...config.size, align, maxLength, position, layer };
  return {
    text,
    styles: { ...config.styles },
    ...place,
    rotationAngle: rotated ? rotationAngle : 0,
  };
}

function dataLabelInfo(config: DataLabelConfig) {
  const { text, val: value, horizontal, dataPointWidth, dataPointHeight } = config;
  return { text, value, styles: { ...config.styles }, horizontal, dataPointWidth, dataPointHeight };
}

export default itemInfoBuilders;

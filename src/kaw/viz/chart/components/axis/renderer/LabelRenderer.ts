import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type { Edge, Point, Size } from '../../contracts.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';

/** What draws and measures the labels of a category axis: the default renderer or a custom one. */

export interface LabelSizeRequest {
  ctx: DataContext;
  styles: TextStyle;
  text: string;
  layer: number;
  /** The room along the axis. */
  size: number;
  position: Edge;
  rotated: boolean;
  /** Degrees. */
  rotationAngle: number;
  cellWidth: number;
  cellStart: number;
  /** A label that is too long is cut to its room. */
  disableAutoRotation?: boolean;
  /** The width before the axis' start, into which a leaning label may reach. */
  additionalWidth?: number;
  noEllipsis?: boolean;
  /** The most lines. */
  wrap?: number;
}

export interface LabelSize {
  cellWidth: number;
  cellHeight: number;
  /** False when the label is cut to its room instead. */
  rotated?: boolean;
  /** `minHeight` is one line of a wrapped text. */
  textSize?: Size & { minHeight?: number };
  /** The least room across the axis in which the label still shows something. */
  minCellWidth?: number;
  minCellHeight?: number;
  /** Not even its shortest form fits the label's band. */
  noLabelSpace?: boolean;
  absoluteTextBaselineOffset?: number;
}

/** A label to draw. Its point lies half way up the text, at the end that `align` names. */
export interface LabelConfig extends Point {
  ctx: DataContext;
  styles: TextStyle;
  text: string;
  layer: number;
  position: Edge;
  rotated: boolean;
  rotationAngle: number;
  align: 'start' | 'middle' | 'end';
  /** The room of its cell. */
  size: Size;
  /** A longer text is shortened. */
  maxLength: number;
  /** The most lines. */
  wrap: number;
  /** The paint of the style's colour. */
  fill?: string;
  textAnchor?: string;
  reverseDots?: boolean;
}

/** The default renderer's operations, to which a custom one may delegate. */
export interface ExposedRenderer {
  renderer(config: LabelConfig): SVGElement;
  update(element: SVGElement, config: LabelConfig): void;
  getPreferredSize(request: LabelSizeRequest): LabelSize;
  autoHide(): boolean;
}

/** Where an operation is missing or answers nothing, that of the default renderer serves. */
export interface LabelRenderer {
  (config: LabelConfig, defaults: ExposedRenderer): SVGElement | null | undefined;
  getPreferredSize?(
    request: LabelSizeRequest,
    defaults: ExposedRenderer,
  ): LabelSize | null | undefined;
  isAllowEmptySegement?(): boolean;
}

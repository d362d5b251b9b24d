import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type { LabelRenderer, LabelSize } from '../../axis/renderer/LabelRenderer.ts';
import type { Edge, LayerBands, Size } from '../../contracts.ts';
import type { AxisBindingField } from '../AxisBodyUtil.ts';
import type { TextStyle } from '../StyleUtils.ts';

/** The labels of a category axis: one layer for each field, the outermost first. */

/** One label. "Along" and "across" refer to the axis. */
export interface LabelCell {
  id: number;
  layer: number;
  text: string;
  ctx: DataContext;
  /** How many categories it spans. */
  space: number;
  /** The cells of the next inner layer under it. */
  children?: LabelCell[];
  parentIndex?: number;
  /** On the axis of a waterfall: the kind of its category's bar. */
  _waterfallType?: number;
  /** One of the two is its band along the axis, the other its extent across. */
  cellWidth: number;
  cellHeight: number;
  cellStart: number;
  cellEnd: number;
  middle: number;
  isVisible?: boolean;

  // once it is measured
  _preferredSize?: LabelSize;
  contentWidth?: number;
  contentHeight?: number;
  /** The label's extent along the axis. */
  start?: number;
  end?: number;
  /** The label's preferred and smallest extent across the axis. */
  textBand?: number;
  minTextBand?: number;
}

/** A layer, or just its bands. One whose visibility is not decided yet counts as shown. */
export interface BandedLayer extends LayerBands {
  cells?: LabelCell[];
  isVisible?: boolean;
  /** The thickness that it was given. */
  layerBand?: number;
  rotated?: boolean;
  hasEmptyCell?: boolean;
  /** Its labels are equally long along the axis, so they can be picked anew without measuring. */
  reCalculateLayerContext?: boolean;
}

export interface LabelLayer extends BandedLayer {
  cells: LabelCell[];
  layerBand: number;
  rotationAngle?: number;
}

/** The sizes of the components beside the axis by their names; "free" is the empty room before them. */
export type OtherSizes = Partial<Record<string, Pick<Size, 'width'>>>;

export interface LabelLayoutConfig {
  position: Edge;
  propStyle: TextStyle;
  /** For all layers but the innermost. */
  propParentStyle: TextStyle;
  labelVisible: boolean;
  /** A layer rotates when more than this share of its labels is too long. */
  truncatedLabelRatioSetting: number;
  /** "fixed" rotates labels that would fit too. */
  autoRotateSetting?: string;
  labelRenderer?: LabelRenderer | null;
  defaultRotationAngle: number;
  rotationAngleSetting: number;
  otherSize?: OtherSizes | null;
  /** The thickness that the axis can have. */
  room: number;
  /** The most lines of a flat label. */
  wrap?: number;
  isAllowEmptySegement?: boolean;
}

/** Who keeps the layers: an axis body or a radar plot. */
export interface LabelHost {
  _bindingFields?: AxisBindingField[] | null;
  _cellDict: Map<number, LabelCell>;
}

/** Measures a cell with the settings of its layer. */
export type Measure = (cell: LabelCell) => LabelSize;

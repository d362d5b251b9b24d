/*
 * Asks the given renderer for a label's size, falls back to the default one where that yields
 * none, and writes the outcome into the cell. The axis position decides which size fields run
 * along the axis and which across, so one path serves both directions. A new call overwrites the
 * earlier measurement, so a cell holds only the latest.
 */
import PositionUtil from '../../../../framework/common/util/PositionUtil.ts';
import DefaultCategoryLabelRenderer from '../../axis/renderer/DefaultCategoryLabelRenderer.ts';
import type {
  LabelRenderer,
  LabelSize,
  LabelSizeRequest,
} from '../../axis/renderer/LabelRenderer.ts';
import type { Edge } from '../../contracts.ts';
import type { TextStyle } from '../StyleUtils.ts';
import cellFields from './cellFields.ts';
import roomBefore from './roomBefore.ts';
import type { LabelCell, OtherSizes } from './types.ts';

/** What all labels of a layer are measured with. */
export interface MeasureSettings {
  renderer?: LabelRenderer | null;
  position: Edge;
  styles: TextStyle;
  rotated: boolean;
  rotationAngle: number;
  disableAutoRotation: boolean;
  otherSize?: OtherSizes | null;
  wrap?: number;
  noEllipsis?: boolean;
}

/** Measures a cell's label, for its band or the given room along the axis, and notes it in the cell. */
function fillPreferredSize(cell: LabelCell, settings: MeasureSettings, room?: number): LabelSize {
  const { renderer, position, rotated, rotationAngle, otherSize } = settings;
  const { band, across, minAcross } = cellFields(PositionUtil.isVertical(position));
  // A room of 0 counts as given; only a missing one falls back to the cell's band. The line limit
  // is passed on for flat labels alone.
  const request: LabelSizeRequest = {
    ctx: cell.ctx,
    styles: settings.styles,
    text: cell.text,
    layer: cell.layer,
    size: room ?? cell[band],
    position,
    rotated,
    rotationAngle,
    cellWidth: cell.cellWidth,
    cellStart: cell.cellStart,
    disableAutoRotation: settings.disableAutoRotation,
    additionalWidth: roomBefore(otherSize),
    noEllipsis: settings.noEllipsis,
    wrap: !rotated || rotationAngle === 0 ? settings.wrap : undefined,
  };
  const size =
    renderer?.getPreferredSize?.(request, DefaultCategoryLabelRenderer.expose) ??
    DefaultCategoryLabelRenderer.getPreferredSize(request);

  cell._preferredSize = size;
  cell.contentWidth = size.cellWidth;
  cell.contentHeight = size.cellHeight;
  // A label 40 long around the middle 100 spans 80 to 120.
  cell.start = cell.middle - size[band] / 2;
  cell.end = cell.middle + size[band] / 2;
  cell.textBand = size[across];
  // The 0 is written into the size too, so the caller finds a number there.
  cell.minTextBand = size[minAcross] ??= 0;
  return size;
}

export default fillPreferredSize;

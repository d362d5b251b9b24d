/*
 * Draws one label of a category axis into a parent group. From the measured text, the cell and the
 * canvas follow the anchor point, the alignment and the longest length the text may take. That
 * geometry feeds both the config for the text renderer, which may come from the settings, and the
 * background rectangle, so that the two stay aligned. Last, a context with the cell's identity and
 * its leaf categories is attached to the group's node.
 */
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type Selection from '../../../../framework/common/svg/Selection.ts';
import type { Values } from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import Edges from '../../../layout/Edges.ts';
import metrics from '../../../layout/metrics.ts';
import type { Size } from '../../contracts.ts';
import LabelScan from '../../util/labelLayers/LabelScan.ts';
import type { LabelCell, LabelLayer } from '../../util/labelLayers/types.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';
import type AxisCanvas from './AxisCanvas.ts';
import AxisText from './AxisText.ts';
import DefaultCategoryLabelRenderer, { type Rotation } from './DefaultCategoryLabelRenderer.ts';
import type { LabelConfig } from './LabelRenderer.ts';

export interface LabelPlace {
  layer: LabelLayer;
  /** Of the cell in its layer. */
  index: number;
  /** From the axis line to the layer. */
  depth: number;
  styles: TextStyle;
  /** From the cell's middle back to where the axis is cut off. */
  reach: number;
}

/** What behaviours find on a label's group. */
export interface CategoryLabelContext
  extends Pick<LabelCell, 'id' | 'ctx' | 'layer' | 'cellWidth' | 'cellHeight'> {
  _cellIndex: number;
  /** The contexts of the categories under the label of a group. */
  children?: DataContext[];
}

type Geometry = Pick<LabelConfig, 'x' | 'y' | 'align' | 'maxLength' | 'wrap'>;

const { TICK_LENGTH, LABEL_GAP } = metrics.AXIS;
const CLASS = Constants.CSS.CLASS.AXIS;
/** Around the text, for the background that shows hover and focus. */
const BACKGROUND_PADDING = 2;

/** Draws one label of a category axis: a group with a background rectangle and the renderer's text. */
function drawCategoryLabel(parent: Selection, canvas: AxisCanvas, place: LabelPlace): void {
  const { layer, index, styles } = place;
  const cell = layer.cells[index];
  const text = AxisText.measure(cell.text, styles);
  const geometry = geometryOf(cell, text, canvas, place);
  const config: LabelConfig = {
    x: geometry.x,
    y: geometry.y,
    align: geometry.align,
    wrap: geometry.wrap,
    maxLength: geometry.maxLength + LabelScan.TOLERANCE,
    ctx: cell.ctx,
    text: cell.text,
    layer: cell.layer,
    styles,
    fill: canvas.paint(styles.color),
    position: canvas.position,
    rotated: Boolean(layer.rotated),
    rotationAngle: layer.rotationAngle ?? 0,
    size: { width: cell.cellWidth, height: cell.cellHeight },
    textAnchor: canvas.textAnchor,
    reverseDots: canvas.reverseDots,
  };
  // A renderer from the settings that returns null or undefined leaves the label to the default
  // one.
  const element =
    canvas.settings.labelRenderer?.(config, DefaultCategoryLabelRenderer.expose) ??
    DefaultCategoryLabelRenderer(config);
  // The rotation is read back from the data on the rendered element and put on the group, so text
  // and background turn together about one point.
  const rotation = DataGraphics.getData<Rotation>(element);
  const item = parent.append('g', {
    class: `${CLASS.LABEL} ${CLASS.ITEM}`,
    'categorylabel-id': cell.id,
    transform: rotation?.r && `rotate(${rotation.r} ${rotation.x} ${rotation.y})`,
  });

  item.append('rect', backgroundOf(geometry, text));
  item.node.appendChild(element);
  DataGraphics.setContext(item.node, contextOf(cell, index));
}

/** Of a layer's band, the tick takes the first pixels; the gap is split between the text's ends. */
function geometryOf(cell: LabelCell, text: Size, canvas: AxisCanvas, place: LabelPlace): Geometry {
  const { layer, depth, reach } = place;
  const isLeading = Edges.isLeading(canvas.position);
  // A layer may ask for more than the axis has left: with a band of 50, a thickness of 60 and a
  // depth of 20, the label gets 40.
  const band = Math.min(layer.layerBand, canvas.thickness - depth);
  const room = band - TICK_LENGTH;
  const textDepth = depth + TICK_LENGTH + LABEL_GAP / 2;

  // beside an upright axis
  if (canvas.isVertical) {
    const { x, y } = canvas.point(cell.middle, textDepth);
    return { x, y, align: isLeading ? 'end' : 'start', maxLength: room - LABEL_GAP, wrap: 1 };
  }

  // flat
  if (!layer.rotated) {
    const height = Math.min(cell.contentHeight ?? 0, room - LABEL_GAP);
    // As many whole lines as fit, but at least one: a height of 35 holds 3 lines of 10. The point
    // marks the middle of the first line, which on a leading edge lies farthest from the axis, at
    // 25, so that the last one ends up at 5; elsewhere the first line itself lies at 5.
    const wrap = Math.max(Math.floor(height / text.height + LabelScan.TOLERANCE), 1);
    const firstLine = (isLeading ? wrap - 0.5 : 0.5) * text.height;
    const { x, y } = canvas.point(cell.middle, textDepth + firstLine);
    return { x, y, align: 'middle', maxLength: cell.contentWidth ?? cell.cellWidth, wrap };
  }

  const align = isLeading ? 'start' : 'end';
  // Upright text is limited by the band alone; the sideways limit below would divide by a cosine
  // of practically zero.
  if (layer.rotationAngle === 90) {
    const { x, y } = canvas.point(cell.middle, textDepth);
    return { x, y, align, maxLength: room - LABEL_GAP, wrap: 1 };
  }

  // leaning: below the plot towards the axis' start, above it towards the end
  const angle = ((layer.rotationAngle ?? 0) * Math.PI) / 180;
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  const sideways = (isLeading ? canvas.length - cell.middle : reach) - (text.height / 2) * sin;
  const { x, y } = canvas.point(cell.middle, depth + TICK_LENGTH + (text.height / 2) * cos);
  // Two limits apply along the slanted text, the band's depth and the way sideways. At 30 degrees,
  // with a room of 40, a text height of 10 and a reach of 60, they are (40 - 8.66) / 0.5 = 62.7
  // and (60 - 2.5) / 0.866 = 66.4, so the depth decides.
  return {
    x,
    y,
    align,
    maxLength: Math.min((room - text.height * cos) / sin, sideways / cos),
    wrap: 1,
  };
}

function backgroundOf({ x, y, align, maxLength, wrap }: Geometry, text: Size): Values {
  // A band too thin for text can make the length negative; it then counts as zero and the
  // rectangle keeps just its padding, 4 wide.
  const width = Math.max(Math.min(text.width, maxLength), 0);
  const left = { start: x, middle: x - width / 2, end: x - width }[align];

  return {
    x: NumberUtils.round(left - BACKGROUND_PADDING),
    y: NumberUtils.round(y - text.height / 2 - BACKGROUND_PADDING),
    width: NumberUtils.round(width + 2 * BACKGROUND_PADDING),
    height: NumberUtils.round(wrap * text.height + 2 * BACKGROUND_PADDING),
    fill: 'transparent',
  };
}

function contextOf(cell: LabelCell, index: number): CategoryLabelContext {
  const { id, ctx, layer, cellWidth, cellHeight } = cell;
  const children = cell.children && leavesOf(cell).map((leaf) => leaf.ctx);
  return { id, ctx, layer, cellWidth, cellHeight, _cellIndex: index, children };
}

/**
 * Descends to the lowest level: a group of two groups with 3 and 2 categories yields 5 cells, in
 * order.
 */
function leavesOf(cell: LabelCell): LabelCell[] {
  return cell.children?.flatMap(leavesOf) ?? [cell];
}

export default drawCategoryLabel;

/*
 * Draws tick lines, a highlighted zero line and radar polygons into groups found or created by
 * class. The first two turn a tick into a pixel position and share the helpers for stroke and end
 * points; the radar uses the tick position as a radius. Value lines are rebuilt inside their group
 * on each call, and the zero line is replaced inside its holder.
 */
import type EffectManager from '../../../framework/common/effect/EffectManager.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type { Values } from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type PropertyManager from '../../../framework/property/PropertyManager.ts';
import type ValueScale from '../../scales/ValueScale.ts';
import ValueScaleUtil from '../../scales/ValueScaleUtil.ts';
import type { Point } from '../contracts.ts';

/** Draws the lines behind the marks of a plot. Every scale given here maps values to pixels. */

/** The way in which the lines run. */
export type LineDirection = 'horizontal' | 'vertical';

export interface GridlineSettings {
  visible?: boolean;
  color?: string | null;
  size?: number | string;
  type?: string;
  zeroLine?: { highlight?: boolean; color?: string | null };
}

const { CLASS } = Constants.CSS;
const { DASHED, DOTTED, INCISED } = Constants.GRIDLINE_TYPE;
const ZERO_LINE = 'v-zeroline';
const INCISION_COLOR = '#ffffff';

const GridlineRenderer = {
  /** One line at each tick, in the place of those that this direction had. */
  drawValueGridline(
    selection: Selection,
    width: number,
    height: number,
    scale: ValueScale,
    properties: PropertyManager,
    direction: LineDirection,
    effectManager?: EffectManager,
  ): void {
    // Here the manager stands at the gridline settings themselves, while drawZeroLine expects one
    // from which 'gridline' can be read.
    const settings = properties.get<GridlineSettings | undefined>() ?? {};
    const classes = `${CLASS.GRIDLINE_GROUP} v-gridline-${direction}`;

    // The group of an earlier drawing must go too, or hidden lines would stay on the screen.
    if (!settings.visible) {
      selection.child(classes)?.remove();
      return;
    }
    const color = paintOf(settings.color);
    const stroke = effectManager?.register({ fillColor: color }) ?? color;
    // Lines inherit their stroke from the group. Emptying it first keeps repeated drawings from
    // piling up lines.
    const group = selection.ensure('g', classes).empty().attrs(strokeOf(stroke, settings));
    // The second line lies one thickness below a horizontal line or to the left of a vertical one:
    // at size 2, position 50 gives 52 or 48. A size that is zero or not a plain number, such as
    // '2px', counts as 1 here.
    const incision = (direction === 'horizontal' ? 1 : -1) * (Number(settings.size) || 1);

    for (const position of getTickPositions(scale)) {
      if (settings.type === INCISED) {
        const ends = endsOf(position + incision, width, height, direction);
        // Its own stroke overrides the one inherited from the group.
        group.append('line', { class: CLASS.GRIDLINE_INCISED, ...ends, stroke: INCISION_COLOR });
      }
      group.append('line', {
        class: CLASS.GRIDLINE,
        ...endsOf(position, width, height, direction),
      });
    }
  },

  /**
   * Draws, moves or removes the line at zero, which is needed only where the axis line is elsewhere.
   * In translate mode it is placed by a transform, which a zoom can change.
   */
  drawZeroLine(
    selection: Selection,
    width: number,
    height: number,
    scale: ValueScale,
    properties: PropertyManager,
    direction: LineDirection,
    defaultColor?: string | null,
    translateMode = false,
  ): void {
    const settings = properties.get<GridlineSettings | undefined>('gridline');
    if (!settings?.zeroLine?.highlight) {
      return;
    }
    // Index 0 means that zero is the first tick, and -1 that it is no tick at all. Ticks of -20, 0
    // and 20 give 1, so the line is drawn.
    if (ValueScaleUtil.getTicks(scale).indexOf(0) <= 0) {
      selection.child(CLASS.ZERO_LINE_GROUP)?.remove();
      return;
    }
    const color =
      settings.zeroLine.color ||
      defaultColor ||
      properties.origin.get<string | undefined>('categoryAxis.color');
    // Reuses a clip path that already lies directly in the selection; without one the attribute
    // gets no value.
    const clip = selection.children().find(({ node }) => node.localName === 'clipPath');
    const position = NumberUtils.preciseSimple(scale.scale(0));
    // The outer group is clipped and the inner one is moved. With both on one element, the
    // clipping region would travel with the line.
    const holder = selection
      .ensure('g', CLASS.ZERO_LINE_GROUP)
      .attrs({
        ...strokeOf(paintOf(color), settings),
        'pointer-events': 'none',
        'clip-path': clip && `url(#${clip.attr('id')})`,
      })
      .ensure('g', ZERO_LINE);

    // In translate mode the line is drawn at 0, because the transform below adds the position;
    // using it in both places would shift the line twice.
    holder.empty().append('line', endsOf(translateMode ? 0 : position, width, height, direction));
    if (translateMode && direction === 'horizontal') {
      // Keeps the untouched starting position on the node, apart from the transform that may
      // change later.
      DataGraphics.setData(holder.translate(0, position).node, { initPosY: position });
    } else if (translateMode) {
      DataGraphics.setData(holder.translate(position, 0).node, { initPosX: position });
    }
  },

  /** One polygon at each tick. The angles are in radians, counter-clockwise from the top. */
  drawRadarGridLine(
    selection: Selection,
    center: Point,
    branchAngles: readonly number[],
    scale: ValueScale,
    { visible, color, size }: GridlineSettings,
  ): void {
    if (!visible) {
      return;
    }
    const grid = selection.ensure('g', CLASS.GRIDLINE_GROUP);
    const style = { class: CLASS.GRIDLINE_INCISED, stroke: paintOf(color), 'stroke-width': size };

    // A radius of 0 would collapse the polygon into the centre, so that tick is dropped.
    for (const radius of getTickPositions(scale).filter(Boolean)) {
      const polygon = grid.append('g');
      // With the centre at 100, 100 and a radius of 50, angle 0 gives 100, 50 and a quarter turn
      // gives 50, 100, which is to the left.
      const corners = branchAngles.map((angle) => ({
        x: NumberUtils.round(center.x - radius * Math.sin(angle)),
        y: NumberUtils.round(center.y - radius * Math.cos(angle)),
      }));

      corners.forEach(({ x, y }, branch) => {
        // For the first branch the index is -1, which picks the last corner and closes the
        // polygon.
        const from = corners.at(branch - 1)!;
        polygon.append('line', { ...style, x1: from.x, y1: from.y, x2: x, y2: y });
      });
    }
  },
};

function getTickPositions(scale: ValueScale): number[] {
  return ValueScaleUtil.getTicksPosition(ValueScaleUtil.getTicks(scale), scale);
}

/**
 * An empty or missing colour is passed on without conversion, which lets callers still tell that
 * none was given.
 */
function paintOf(color: string | null | undefined): string | null | undefined {
  return color && ColorUtils.safePaint(NameColorUtils.convertColor(color));
}

/**
 * Dashed and dotted lines share one dash pattern; other types get null. A missing or zero size
 * becomes 1.
 */
function strokeOf(stroke: string | null | undefined, { size, type }: GridlineSettings): Values {
  return {
    stroke,
    'stroke-width': size || 1,
    'shape-rendering': 'crispEdges',
    'stroke-dasharray': type === DASHED || type === DOTTED ? Constants.DASH_TYPE_ARRAY : null,
  };
}

function endsOf(position: number, width: number, height: number, direction: LineDirection): Values {
  const at = NumberUtils.round(position);
  return direction === 'horizontal'
    ? { x1: 0, x2: NumberUtils.round(width), y1: at, y2: at }
    : { x1: at, x2: at, y1: 0, y2: NumberUtils.round(height) };
}

export default GridlineRenderer;

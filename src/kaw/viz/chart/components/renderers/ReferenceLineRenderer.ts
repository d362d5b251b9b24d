/*
 * Places the configured lines of all axes first, then draws the lines and after them the labels,
 * in a group that replaces the one of the last drawing. Each setting becomes a placed line with a
 * numeric value and a pixel position, or is dropped. Both drawing passes work on that one list, so
 * a line out of sight has no label either.
 */
import type Selection from '../../../framework/common/svg/Selection.ts';
import ColorUtils from '../../../framework/common/util/ColorUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import FiscalUtil from '../../../framework/common/util/FiscalUtil.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import TimeUtil from '../../../framework/common/util/TimeUtil.ts';
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import ValueScale from '../../scales/ValueScale.ts';
import type { Edge, Size } from '../contracts.ts';
import type { AxisHandler } from '../plots/handlers/AxisHandler.ts';
import ValueHandler from '../plots/handlers/ValueHandler.ts';
import drawReferenceLabel from '../referencelines/drawReferenceLabel.ts';
import type { ReferenceLineRequest } from '../referencelines/requests.ts';
import type { DefaultStyle, LabelStyle, LineSettings } from '../referencelines/types.ts';
import StyleUtils from '../util/StyleUtils.ts';
import TextUtils from '../util/TextUtils.ts';

/** A line that lies in the visible part of the plot. */
interface PlacedLine {
  settings: LineSettings;
  axis: string;
  /** Its index among the lines of its axis. */
  id: number;
  /**
   * A number in the terms of the axis scale; on the time axis it is the converted date.
   */
  value: number;
  isHorizontal: boolean;
  /** A y for a horizontal line, else an x. */
  position: number;
}

const GROUP = 'v-referenceline-group';
const OPACITY = 0.8;
const WIDTHS = { min: 1, max: 7 };
const { DASHED, DOTTED, INCISED } = Constants.GRIDLINE_TYPE;

/** Draws the lines that mark fixed values of a plot's axes, and above all of them their labels. */
const ReferenceLineRenderer = {
  render(request: ReferenceLineRequest): void {
    const { selection, clipPath, props } = request;
    const { line, defaultStyle = {} } = props.referenceLine;
    const lines = Object.entries(line ?? {}).flatMap(([axis, list]) =>
      Array.isArray(list) ? placeLines(axis, list, request) : [],
    );

    // Comes before the early return, so that the old drawing also disappears when no line is left.
    selection.child(GROUP)?.remove();
    if (lines.length === 0) {
      return;
    }
    const group = selection.append('g', {
      class: GROUP,
      'clip-path': clipPath && `url(#${clipPath.id})`,
    });
    // A separate pass from the labels: SVG paints in document order, and a label drawn along with
    // its line could be crossed by a later one.
    for (const placed of lines) {
      drawLine(group, placed, defaultStyle, request);
    }

    const labels = group.append('g', { class: 'v-referenceline-labels' });
    for (const placed of lines) {
      const { label } = placed.settings;
      if (label?.text && label.visible !== false) {
        const style = labelStyleOf(label, defaultStyle.label ?? {});
        const edge = edgeOf(placed, request);
        // Includes the line itself, so the label drawer gets the positions of all lines in this
        // direction.
        const alike = lines.filter(({ isHorizontal }) => isHorizontal === placed.isHorizontal);
        drawReferenceLabel(
          labels,
          {
            ...placed,
            text: String(label.text),
            style,
            edge,
            lines: alike.map(({ position }) => position),
          },
          request,
        );
      }
    }
  },
};

/** Leaves out the lines that are hidden, have no value or are out of sight. */
function placeLines(
  axis: string,
  list: readonly (LineSettings | null)[],
  request: ReferenceLineRequest,
): PlacedLine[] {
  const { xHandlers, yHandlers, isPercentage, width, height } = request;
  const { realSize, offset } = request.props;
  const handler = [...xHandlers, ...yHandlers].find(({ id }) => id === axis);
  const scale = handler?.getScale();
  // Settings for an unknown axis, or for one without a value scale, are ignored as a whole.
  if (!handler || !(scale instanceof ValueScale)) {
    return [];
  }
  // A line runs across its axis, so a value on a y axis gives a horizontal line.
  const isHorizontal = !xHandlers.includes(handler);

  return list.flatMap((settings, id) => {
    // This can also be null or false, hence the check by type below; a test for truth would lose
    // lines at 0.
    const value = settings && settings.visible !== false && numberOf(settings.value, axis, request);
    if (!settings || typeof value !== 'number') {
      return [];
    }
    // On a value axis in percentage mode the value is itself the share, so 0.25 means a quarter of
    // the axis. Elsewhere the scale supplies the share.
    const share = isPercentage && handler instanceof ValueHandler ? value : scale.scale(value);
    // Shares grow upwards but SVG's y grows downwards, hence the subtraction. A share of 0.25 with
    // a real height of 200 and an offset of -20 gives 0.75 * 200 - 20 = 130.
    const position = NumberUtils.round(
      isHorizontal ? (1 - share) * realSize.height + offset.y : share * realSize.width + offset.x,
    );
    // Both edges count as visible. The limit is rounded like the position, so a line exactly on
    // the edge is not lost to a fraction.
    const isInSight = position >= 0 && position <= NumberUtils.round(isHorizontal ? height : width);

    return isInSight ? { settings, axis, id, value, isHorizontal, position } : [];
  });
}

function numberOf(
  value: LineSettings['value'],
  axis: string,
  { dataModel, originalProps }: ReferenceLineRequest,
): number | undefined {
  let number: unknown = value;

  // Empty values skip the conversion, so no date is made out of them.
  if (axis === 'timeAxis' && value !== null && value !== undefined && value !== '') {
    number = FiscalUtil.isFiscal(dataModel?._rawData)
      ? FiscalUtil.fiscalToQuantity(value, originalProps)
      : TimeUtil.timeGiven(value, originalProps.get('general.showAsUTC'));
  }
  // The undefined answer is what makes placeLines drop the line.
  return TypeUtils.isNumeric(number) ? Number(number) : undefined;
}

/** The transparent rectangle takes the pointer, also in the gaps of a dashed line. */
function drawLine(
  parent: Selection,
  { settings, axis, id, value, isHorizontal, position }: PlacedLine,
  defaults: DefaultStyle,
  { width, height }: Size,
): void {
  const type = settings.type || defaults.type;
  const size = Number.parseFloat(String(settings.size || defaults.size));
  // Sizes out of range fall back to the minimum instead of being clamped: '3px' gives 3, but 9
  // gives 1, as does a missing size, which parses to NaN.
  const thickness = size >= WIDTHS.min && size <= WIDTHS.max ? size : WIDTHS.min;
  // The group carries the position, so the line and its rectangle are both drawn around 0.
  const group = parent
    .append('g', { class: `v-referenceline-${isHorizontal ? 'horizontal' : 'vertical'}` })
    .translate(isHorizontal ? 0 : position, isHorizontal ? position : 0);
  const element = group.append('g', { class: `v-referenceline v-referenceline-${axis}` });

  DataGraphics.setData(group.node, { value, id });
  element.append('line', {
    ...(isHorizontal ? { x1: 0, y1: 0, x2: width, y2: 0 } : { x1: 0, y1: height, x2: 0, y2: 0 }),
    stroke: type === INCISED ? '#ffffff' : paintOf(settings.color || defaults.color),
    'stroke-width': thickness,
    'stroke-dasharray': type === DASHED || type === DOTTED ? Constants.LINE_DASH_TYPE_ARRAY : null,
    'shape-rendering': 'crispEdges',
    opacity: OPACITY,
  });
  // Centred on the line: a thickness of 4 starts at -2.
  element.append('rect', {
    ...(isHorizontal
      ? { y: -thickness / 2, width, height: thickness }
      : { x: -thickness / 2, width: thickness, height }),
    fill: 'transparent',
  });
}

function labelStyleOf(label: NonNullable<LineSettings['label']>, defaults: LabelStyle): LabelStyle {
  // The label's own style is combined with the default one here; its separate background setting
  // is applied below and wins over both.
  const style = StyleUtils.buildParentStyle(defaults, label.style);

  return {
    ...style,
    fontSize: TextUtils.validateFontStyle(style.fontSize),
    color: paintOf(style.color),
    background: paintOf(label.background || style.background),
  };
}

/** Of two value axes that face each other, each has its labels on its own side. */
function edgeOf({ axis, isHorizontal }: PlacedLine, request: ReferenceLineRequest): Edge {
  const [across, upright] = [request.xHandlers, request.yHandlers].map(valueAxesOf);

  // Left needs exactly two upright value axes, none across, and the first id in sorted order. The
  // second axis, or a lone one, gets right.
  if (isHorizontal) {
    return across.length === 0 && upright.length === 2 && upright[0] === axis ? 'left' : 'right';
  }
  // For value axes 'a' and 'b' across and none upright, 'a' gets top and 'b' gets bottom.
  return upright.length === 0 && across[1] === axis ? 'bottom' : 'top';
}

/**
 * Sorting makes the side depend on the ids and not on the order of the handlers.
 */
function valueAxesOf(handlers: readonly AxisHandler[]): string[] {
  return handlers.flatMap((handler) => (handler instanceof ValueHandler ? handler.id : [])).sort();
}

/**
 * The name is converted first, so the paint check sees the colour that will be used.
 */
function paintOf(color: string | null | undefined): string | null | undefined {
  return ColorUtils.safePaint(NameColorUtils.convertColor(color));
}

export default ReferenceLineRenderer;

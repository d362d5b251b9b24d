import type { Box, Size } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type { AxisModule, AxisPosition } from '../axis/contract.ts';
import joinAxes from './joinAxes.ts';
import type { AxisName, XYModules } from './modules.ts';

type Selections = Readonly<Record<string, NodeSelection>>;
/** What is not the plot's, at each side. */
type Insets = Record<AxisPosition, number>;

const SIDES = [
  ['xAxis', 'bottom'],
  ['yAxis', 'left'],
  ['xAxis2', 'top'],
  ['yAxis2', 'right'],
] as const;
const NONE: Insets = { top: 0, right: 0, bottom: 0, left: 0 };
/** Lengths and labels depend on each other. After the first rounds the insets only grow. */
const FREE_ROUNDS = 2;
const MOST_ROUNDS = 6;
/** In pixels: below it the second axis of categories leaves its room to the first. */
const ROOM_FOR_TWO = 240;

/**
 * Shares a container's size out between its plot and the axes around it, and moves their elements
 * there. The plot gets what the axes leave: these need room for their thickness, and for labels that
 * stand out beyond the ends of the plot.
 */
function arrangeAxes(modules: XYModules, selections: Selections, size: Size): void {
  const axes = SIDES.flatMap(([name, side]): PlacedAxis[] => {
    const axis = modules[name];
    return axis ? [{ name, side, axis }] : [];
  });
  const measures = axes.map(({ axis }) => axis).filter((axis) => !joinAxes.isCategory(axis));

  for (const { side, axis } of axes) {
    const length = isBeside(side) ? size.width : size.height;
    const [first, second] = axes.filter((other) => isBeside(other.side) === isBeside(side));
    const hasOpposite = Boolean(second) && (length >= ROOM_FOR_TWO || !joinAxes.isCategory(axis));

    axis.drawable?.(hasOpposite || axis === first.axis);
    axis.space(length, hasOpposite);
  }
  for (const axis of measures) {
    axis.withoutLabels?.(false);
  }
  let plotBox = fitAxes(axes, modules, size);
  if (isOneBare(measures)) {
    for (const axis of measures) {
      axis.withoutLabels?.(true);
    }
    plotBox = fitAxes(axes, modules, size);
  }
  place(axes, modules, selections, plotBox);
}

interface PlacedAxis {
  name: AxisName;
  side: AxisPosition;
  axis: AxisModule;
}

/** With one scale alone, what belongs to the other would be read on it. */
function isOneBare(axes: readonly AxisModule[]): boolean {
  const wanted = axes.flatMap((axis) => axis.labels?.() ?? []).filter(({ areWanted }) => areWanted);
  return wanted.length > 1 && wanted.some((axis) => axis.areShown !== wanted[0].areShown);
}

/** Answers what is left for the plot. */
function fitAxes(axes: readonly PlacedAxis[], modules: XYModules, size: Size): Box {
  let insets = NONE;

  for (let round = 0; round < MOST_ROUNDS; round++) {
    fitModules(axes, modules, within(size, insets));

    const needed = insetsOf(axes);
    const isSettled = Object.entries(needed).every(([side, length]) => {
      const missing = length - insets[side as AxisPosition];
      return missing < 1 && (missing > -1 || round >= FREE_ROUNDS);
    });
    if (isSettled) {
      break;
    }
    insets = round < FREE_ROUNDS ? needed : larger(needed, insets);
  }

  const plotSize = within(size, insets);
  fitModules(axes, modules, plotSize);
  return { x: insets.left, y: insets.top, ...plotSize };
}

function fitModules(axes: readonly PlacedAxis[], modules: XYModules, plotSize: Size): void {
  modules.plot?.size?.(plotSize);
  joinAxes.all(modules);
  for (const { axis } of axes) {
    axis.plotSize(plotSize);
  }
}

function insetsOf(axes: readonly PlacedAxis[]): Insets {
  return axes.reduce((insets, { side, axis }) => {
    const [start, end] = isBeside(side)
      ? (['top', 'bottom'] as const)
      : (['left', 'right'] as const);

    return larger(insets, {
      ...NONE,
      [side]: thicknessOf(axis, side),
      [start]: axis.startPadding(),
      [end]: axis.endPadding(),
    });
  }, NONE);
}

function place(
  axes: readonly PlacedAxis[],
  modules: XYModules,
  selections: Selections,
  { x, y, width, height }: Box,
): void {
  for (const name of ['plot', 'background'] as const) {
    modules[name]?.size?.({ width, height });
    selections[name]?.attr('transform', `translate(${x}, ${y})`);
  }
  for (const { name, side, axis } of axes) {
    const thickness = thicknessOf(axis, side);
    const corners = {
      top: [x, y - thickness],
      right: [x + width, y],
      bottom: [x, y + height],
      left: [x - thickness, y],
    };
    axis.width(isBeside(side) ? thickness : width);
    axis.height(isBeside(side) ? height : thickness);
    selections[name].attr('transform', `translate(${corners[side].join(', ')})`);
  }
}

function thicknessOf(axis: AxisModule, side: AxisPosition): number {
  return axis.getPreferredSize()[isBeside(side) ? 'width' : 'height'];
}

function within({ width, height }: Size, { top, right, bottom, left }: Insets): Size {
  return {
    width: Math.max(width - left - right, 0),
    height: Math.max(height - top - bottom, 0),
  };
}

function larger(a: Insets, b: Insets): Insets {
  return {
    top: Math.max(a.top, b.top),
    right: Math.max(a.right, b.right),
    bottom: Math.max(a.bottom, b.bottom),
    left: Math.max(a.left, b.left),
  };
}

function isBeside(side: AxisPosition): boolean {
  return side === 'left' || side === 'right';
}

export default arrangeAxes;

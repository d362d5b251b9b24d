import type { Box, Size } from '../../../../ui/dom/Geometry.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import type { AxisPosition } from '../axis/contract.ts';
import type { Module } from '../contract.ts';
import joinAxes from './joinAxes.ts';

type Modules = Readonly<Record<string, Module>>;
type Selections = Readonly<Record<string, NodeSelection>>;
/** What is not the plot's, at each side. */
type Insets = Record<AxisPosition, number>;

const AXES = { xAxis: 'bottom', yAxis: 'left', xAxis2: 'top', yAxis2: 'right' } as const;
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
function arrangeAxes(modules: Modules, selections: Selections, size: Size): void {
  const axes = Object.entries(AXES).filter(([name]) => modules[name]);
  const measures = axes
    .map(([name]) => modules[name])
    .filter((axis) => axis.labels && !joinAxes.isCategory(axis));

  for (const [name, side] of axes) {
    const length = isBeside(side) ? size.width : size.height;
    const [first, second] = axes.filter(([, other]) => isBeside(other) === isBeside(side));
    const hasOpposite =
      Boolean(second) && (length >= ROOM_FOR_TWO || !joinAxes.isCategory(modules[name]));

    modules[name].drawable?.(hasOpposite || name === first[0]);
    modules[name].space(length, hasOpposite);
  }
  for (const axis of measures) {
    axis.withoutLabels(false);
  }
  let plotBox = fitAxes(axes, modules, size);
  if (isOneBare(measures)) {
    for (const axis of measures) {
      axis.withoutLabels(true);
    }
    plotBox = fitAxes(axes, modules, size);
  }
  place(axes, modules, selections, plotBox);
}

type Axes = [name: string, side: AxisPosition][];

/** With one scale alone, what belongs to the other would be read on it. */
function isOneBare(axes: readonly Module[]): boolean {
  const wanted = axes.map((axis) => axis.labels()).filter(({ areWanted }) => areWanted);
  return wanted.length > 1 && wanted.some((axis) => axis.areShown !== wanted[0].areShown);
}

/** Answers what is left for the plot. */
function fitAxes(axes: Axes, modules: Modules, size: Size): Box {
  let insets = NONE;

  for (let round = 0; round < MOST_ROUNDS; round++) {
    fitModules(axes, modules, within(size, insets));

    const needed = insetsOf(axes, modules);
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

function fitModules(axes: Axes, modules: Modules, plotSize: Size): void {
  modules.plot?.size(plotSize);
  joinAxes.all(modules);
  for (const [name] of axes) {
    modules[name].plotSize(plotSize);
  }
}

function insetsOf(axes: Axes, modules: Modules): Insets {
  return axes.reduce((insets, [name, side]) => {
    const axis = modules[name];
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
  axes: Axes,
  modules: Modules,
  selections: Selections,
  { x, y, width, height }: Box,
): void {
  for (const name of ['plot', 'background']) {
    modules[name]?.size?.({ width, height });
    selections[name]?.attr('transform', `translate(${x}, ${y})`);
  }
  for (const [name, side] of axes) {
    const axis = modules[name];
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

function thicknessOf(axis: Module, side: AxisPosition): number {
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

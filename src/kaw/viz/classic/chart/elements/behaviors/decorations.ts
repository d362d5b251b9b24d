/*
 * Gives the interaction a table of operations by name, each of which finds the modules that take
 * part at the moment of the call and hands its arguments on to them. Work on nodes is shared out
 * among the plots and work on a label goes to its axis, both through decorationRouters. Details
 * reach every module that can show or hide them. Lassos go to the object passed in, and panning to
 * the pan module.
 */
import type { Point } from '../../../../chart/components/contracts.ts';
import type { Module } from '../../../modules/contract.ts';
import operationsOf, { type Operation } from '../../../modules/operationsOf.ts';
import type LassoDecoration from '../utils/LassoDecoration.ts';
import decorationRouters from './decorationRouters.ts';
import InteractionHelper, { type Modules } from './InteractionHelper.ts';

/** What the modules of a chart do for its interaction. They are looked up anew each time, since they change. */
function createDecorations(
  modulesOf: () => Modules,
  lasso: LassoDecoration,
): Record<string, Operation> {
  // An entry of the modules may be one module or a list, hence the flattening. The filter is also
  // what lets the callers below assert that the operation exists.
  const having = (operation: string) =>
    Object.values(modulesOf())
      .flat()
      .filter((module) => operationsOf(module)[operation]);
  const onPlots =
    (operation: string): Operation =>
    (nodes: Element | readonly Element[], ...more) => {
      // Both lists must keep the same order, since mainPlot pairs them by index. With one plot the
      // nodes arrive as they were given, perhaps a single element; with two or more, each plot
      // gets an array of its own nodes.
      const plots = having(operation);
      return decorationRouters.mainPlot(
        plots,
        plots.map((plot) => operationsOf(plot)[operation]!),
      )(nodes, ...more);
    };
  const onAll =
    (operation: string): Operation =>
    (...given) => {
      for (const module of having(operation)) {
        operationsOf(module)[operation]!(...given);
      }
    };
  const onAxis =
    (operation: string): Operation =>
    (...given) =>
      decorationRouters.axisLabel(InteractionHelper.getAxes(modulesOf()), operation)(...given);

  return {
    clearPlot: (isGray?: boolean) => {
      for (const plot of having('highlight')) {
        plot.clear?.(isGray);
      }
    },
    highlightBySelecting: onPlots('highlight'),
    // Takes the node alone and puts true after it; further arguments of the caller do not reach
    // the plots, unlike with highlightBySelecting.
    highlightByHover: (node: Element) => onPlots('highlight')(node, true),
    unhighlight: onPlots('unhighlight'),
    showDetail: onAll('showTooltip'),
    hideDetail: onAll('hideTooltip'),
    highlightLegendItem: (item: Element) => {
      for (const legend of having('highlightLegendItem')) {
        // Only the legend whose parent element holds the item lights it up, while unhighlighting
        // goes to all legends.
        if (legend.parent?.()?.node()?.contains(item)) {
          legend.highlightLegendItem?.(item);
        }
      }
    },
    unhighlightLegendItem: onAll('unhighlightLegendItem'),
    defocusAxisLabel: onAxis('defocusAxisLabel'),
    unhoverOnAxisLabel: onAxis('unhoverOnAxisLabel'),
    lassostart: (host: Element, point: Point) => lasso.start(host, point),
    lassomove: (host: Element, point: Point) => lasso.moveTo(host, point),
    lassoend: () => lasso.end(),
    panStart: (point: Point) => onPan(modulesOf(), 'panStart', point),
    panMove: (point: Point) => onPan(modulesOf(), 'panMove', point),
    panEnd: () => onPan(modulesOf(), 'panEnd'),
  };
}

/** The controller tells the plots. */
function onPan(modules: Modules, operation: string, point?: Point): void {
  operationsOf(modules.pan as Module | undefined)[operation]?.(point);
}

export default createDecorations;

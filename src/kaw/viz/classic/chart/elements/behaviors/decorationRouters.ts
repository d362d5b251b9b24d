import type { Module } from '../../../modules/contract.ts';
import operationsOf, { type Operation } from '../../../modules/operationsOf.ts';
import InteractionHelper from './InteractionHelper.ts';

type Nodes = Element | readonly Element[];

/** Find the module that a decoration of the interaction means. */
const decorationRouters = {
  /** Brings an operation to the plots that hold its nodes, each with its own. */
  mainPlot(plots: readonly Module[], operations: readonly Operation[]): Operation {
    if (plots.length < 2) {
      return operations[0] ?? (() => {});
    }
    return (nodes: Nodes, ...more) => {
      const shares = new Map<Module, Element[]>();
      for (const node of [nodes].flat()) {
        const plot = InteractionHelper.findPlotModuleByNode(plots, node);
        if (plot) {
          const share = shares.get(plot) ?? [];
          share.push(node);
          shares.set(plot, share);
        }
      }
      plots.forEach((plot, index) => {
        if (shares.has(plot)) {
          operations[index].call(plot, shares.get(plot), ...more);
        }
      });
    };
  },

  /** Brings an operation to the axis that has the label. */
  axisLabel(axes: readonly Module[], operation: string): Operation {
    return (label?: Element, ...more) => {
      const parent = label?.closest('.v-axis')?.parentElement;
      const axis = parent ? axes.find((one) => one.parent?.()?.node() === parent) : undefined;
      operationsOf(axis)[operation]?.(label, ...more);
    };
  },
};

export default decorationRouters;

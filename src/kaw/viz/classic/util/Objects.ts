import type { Module } from '../modules/contract.ts';

/** Finds plots by their elements, and counts and rounds. */
const Objects = {
  /** The elements into which the plots are drawn. */
  getPlotNodes(plots: readonly Module[]): Element[] {
    return plots.flatMap((plot) => nodeOf(plot) ?? []);
  },

  /** Which plot is drawn around the target; -1 when none is. */
  plotIndexContainingTarget(
    plots: readonly Module[],
    target: Element | null,
    plotNodes: readonly Element[] = Objects.getPlotNodes(plots),
  ): number {
    let node = target as SVGElement | null;

    while (node?.ownerSVGElement && !plotNodes.includes(node)) {
      node = node.parentNode as SVGElement | null;
    }
    return node?.ownerSVGElement ? plots.findIndex((plot) => nodeOf(plot) === node) : -1;
  },

  plotContainingTarget(
    plots: readonly Module[],
    target: Element | null,
    plotNodes?: readonly Element[],
  ): Module | null {
    return plots[Objects.plotIndexContainingTarget(plots, target, plotNodes)] ?? null;
  },

  isLabelArea(className: string, mode?: string): boolean {
    return className.includes('v-labelarea') && mode !== 'single';
  },

  /** The length of a list or text, or how many members a record has. */
  size(value: unknown): number {
    const { length } = Object(value ?? {});
    return length === Number(length) ? length : Object.keys(value ?? {}).length;
  },

  /** Rounds the numbers of the record up to eight places, in place. */
  normalizeNumbersCeil<T extends object>(record: T): void {
    for (const [name, value] of Object.entries(record)) {
      if (typeof value === 'number') {
        Object.assign(record, { [name]: Math.ceil(value * 1e8) / 1e8 });
      }
    }
  },
};

function nodeOf(plot: Module): Element | null | undefined {
  return plot.parent?.()?.node();
}

export default Objects;

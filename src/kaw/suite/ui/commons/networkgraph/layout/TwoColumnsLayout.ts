import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import type { LayoutRenderType } from '../../library.ts';
import type { Graph } from '../Graph.ts';
import { LayoutAlgorithm } from './LayoutAlgorithm.ts';
import { Column } from './twoColumns/Column.ts';
import joinColumns from './twoColumns/joinColumns.ts';

/** Between the columns, at least. */
const GAP = 100;
const MARGIN = 25;
/** From right to left, the first column stands further inside. */
const RTL_MARGIN = 30;

/**
 * Has two groups face each other as columns, whose nodes and nested groups stand below each other. All lines
 * lead from one column to the other.
 */
export class TwoColumnsLayout extends LayoutAlgorithm {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.TwoColumnsLayout', {
      metadata: { library: 'kaw.suite.ui.commons' },
    });
  }

  constructor(...args: Arguments<TwoColumnsLayout>) {
    super(...args);
  }

  override getLayoutRenderType(): LayoutRenderType {
    return 'TwoColumns';
  }

  override _findObstacle(graph: Graph): string | undefined {
    const strays = this._listNodesWithoutGroup();
    if (strays) {
      return `Some nodes are missing group: ${strays}`;
    }
    const { length } = graph.getGroups().filter((group) => !group._oParentGroup);
    if (length !== 2) {
      const amount = length > 2 ? 'many' : 'few';
      return `There are too ${amount} columns, ie. groups without a parent group. Expected exactly 2.`;
    }
    const isWithin = graph.getLines().some((line) => {
      const [from, to] = [line.getFromNode(), line.getToNode()].map((node) => node?._oGroup);
      return from?._oTopParentGroup === to?._oTopParentGroup;
    });
    return isWithin
      ? 'For Two columns layout all lines have to go from one column to the other.'
      : undefined;
  }

  override _layOut(graph: Graph): void {
    const groups = graph.getGroups().filter((group) => !group._oParentGroup);
    const columns = groups
      .toSorted((a, b) => (a.getKey()! < b.getKey()! ? -1 : 1))
      .map((group) => new Column(group));
    const width = placeColumns(graph, columns);
    joinColumns(
      graph.getLines().filter((line) => !line._isIgnored()),
      columns,
    );
    if (graph._bIsRtl) {
      this._mirror('x', false, { p1: { x: 0, y: 0 }, p2: { x: width, y: 0 } });
    }
  }
}
export default TwoColumnsLayout;

/** The second column stands at the right end of what is seen. Answers the whole width. */
function placeColumns(graph: Graph, columns: Column[]): number {
  const [left, right] = columns;
  const least = left.fullWidth + right.fullWidth + GAP + 2 * MARGIN;
  const width = Math.max(least, graph.getDomRef('scroller')?.clientWidth ?? 0);
  left.axis = MARGIN + left.fullWidth / 2 + (graph._bIsRtl ? RTL_MARGIN : 0);
  right.axis = width - right.fullWidth / 2 - 1.5 * MARGIN;

  for (const [index, column] of columns.entries()) {
    // the name of the column stands above it
    column.group._iTopGroupIndex = index;
    column.place();
  }
  return width;
}

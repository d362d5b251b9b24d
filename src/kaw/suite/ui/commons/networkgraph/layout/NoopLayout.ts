import { declareClass } from '../../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../../ui/base/declared.ts';
import type { Graph } from '../Graph.ts';
import type { Group } from '../Group.ts';
import axes from './axes.ts';
import GroupBox from './GroupBox.ts';
import { LayoutAlgorithm } from './LayoutAlgorithm.ts';
import lineEnds from './lineEnds.ts';

/** Keeps the places that the application has given to nodes and groups. These reach around their nodes. */
export class NoopLayout extends LayoutAlgorithm {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.layout.NoopLayout', {
      metadata: { library: 'kaw.suite.ui.commons' },
    });
  }

  /** Groups to which the application has given no place follow their nodes. */
  declare _loose: WeakSet<Group>;

  constructor(...args: Arguments<NoopLayout>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._loose = new WeakSet();
  }

  override _layOut(graph: Graph): void {
    for (const group of graph.getGroups()) {
      this._fitGroup(group);
    }
    this._normalizeLines();
    lineEnds.leadToGroups(graph, (element) => this._getNodePoints(element));
  }

  _fitGroup(group: Group): void {
    const hasPlace = () => Number.isFinite(axes.place(group, 'x') + axes.place(group, 'y'));
    // a collapsed group stands where its nodes are
    const corners = group.aNodes
      .filter((node) => !node._isIgnored())
      .flatMap((node) => Object.values(this._getNodePoints(node)))
      .filter(({ x, y }) => Number.isFinite(x + y));

    if (!hasPlace()) {
      this._loose.add(group);
    }
    if (corners.length > 0) {
      GroupBox[this._loose.has(group) ? 'putAround' : 'stretch'](group, corners);
    }
    if (group.getCollapsed() || corners.length === 0) {
      GroupBox.close(group);
      group._iWidth = hasPlace() ? group._iWidth : 0;
    }
  }
}
export default NoopLayout;

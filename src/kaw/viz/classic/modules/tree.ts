/*
 * Keeps a tree of nodes grown from pairs of parents and children, and hands it to `treeRender`
 * with sizes and styles whenever it is drawn. `parseData` has to run before `draw`, which has
 * nothing to show without a tree. Whether a node is open is stored in the node itself, whose
 * children are either in `children` or in `collapsedChildren`. A click swaps these lists and
 * renders again, while a change of `showLevels` deals them out afresh for the whole tree.
 */
import type { PropertyTree } from '../../framework/core/options.ts';
import ElementStyle from '../style/ElementStyle.ts';
import type Transition from '../svg/Transition.ts';
import BasePlot from './plot/BasePlot.ts';
import growTree, { type TreeNode } from './tree/growTree.ts';
import placeNodes from './tree/placeNodes.ts';
import treeRender, { type TreeCallbacks, type TreeSettings } from './tree/treeRender.ts';

const LABEL_OFFSET = 4;
const FONT = { size: 12, weight: 'normal', family: "'Open Sans', Arial, Helvetica, sans-serif" };
const SMALLEST_FONT = 8;
const DURATION = 400;

/** Shows who belongs to whom, as points that are joined by lines. A click closes and opens a point. */
export class Tree extends BasePlot {
  _rdr_treeAllData: TreeNode | null = null;
  /**
   * The method is not bound here, so it needs `context` as its `this`.
   */
  readonly _rdr_UICallbackFuns: TreeCallbacks = {
    idTreeDOMMap: new Map(),
    context: this,
    collapseOrExtend: this.collapseOrExtend,
  };
  /** The pairs from which the tree has grown. */
  private _pairs = '';
  private _isToggling = false;

  override properties(values?: PropertyTree | null): unknown {
    // Read before super takes the new values. Without a change the levels are left alone, as
    // dealing them out would undo the user's clicks.
    const levels = this._props.showLevels;
    const result = super.properties(values);

    if (this._rdr_treeAllData && this._props.showLevels !== levels) {
      this._showLevels();
    }
    return result;
  }

  /** The same data leaves open what the user has opened. */
  parseData(): void {
    const [parents, children] = this._data!.getAnalysisAxisDataByIdx(0)?.values ?? [];
    const rows = [parents, children].map((column) => column?.rows ?? []);
    // Compared by content, so that new arrays with the same members count as the same data.
    const pairs = JSON.stringify(
      rows.map((members) => members.map(({ val, info }) => [val, info])),
    );

    if (pairs !== this._pairs) {
      treeRender.removeTreeDOM(this);
      this._pairs = pairs;
      this._rdr_treeAllData = growTree(rows[0], rows[1]);
      this._dataStructureChange = true;
      this._showLevels();
    }
  }

  /** Where the nodes are depends on which are open. */
  makeScales(): void {}

  draw(): Transition[] {
    const root = this._rdr_treeAllData;
    if (!root) {
      return [];
    }
    const size = { width: this._width ?? 0, height: this._height ?? 0 };
    const settings = this._settings();
    const row = placeNodes(root, size, settings.pointRadius);
    // lines that are closer than their letters are high can't be read
    const font = settings.labelRealStyle;
    // With rows 10 apart, a font size of 12 shrinks to 10. With rows 7 apart there are no labels,
    // and a point's radius is at most 3.5.
    const labelRealStyle = { ...font, 'font-size': Math.min(font['font-size'], row) };
    const hasLabels = settings.hasLabels && row >= SMALLEST_FONT;
    const pointRadius = Math.min(settings.pointRadius, row / 2);

    return treeRender.reRender(
      this._datashapesgroup!,
      root,
      { ...settings, pointRadius, labelRealStyle, hasLabels },
      this._rdr_UICallbackFuns,
      this._effectManager,
    );
  }

  fillOf(fillColor: string): string {
    return this._effectManager.register({ fillColor });
  }

  /** Closes a node that is open, and opens one that is closed. */
  collapseOrExtend(node: TreeNode, _root?: TreeNode): void {
    if (!this._props.clickAble) {
      return;
    }
    // One of the lists is empty, so a swap works both ways. Nodes further down keep their own
    // state.
    [node.children, node.collapsedChildren] = [node.collapsedChildren, node.children];
    if (this._rootSelection) {
      this._isToggling = true;
      this.render(this._rootSelection);
      this._isToggling = false;
    }
  }

  override destroy(): void {
    treeRender.removeTreeDOM(this);
    this._rdr_treeAllData = null;
    super.destroy();
  }

  /** Closes what is below the first levels. */
  private _showLevels(): void {
    // A missing, zero, negative or unreadable number counts as 1.
    const levels = Math.max(Number(this._props.showLevels) || 1, 1);

    function visit(node: TreeNode, level: number): void {
      // Closed nodes are visited too, so that one opened later shows its children closed.
      const children = [...node.children, ...node.collapsedChildren];
      const isOpen = level < levels;
      node.children = isOpen ? children : [];
      node.collapsedChildren = isOpen ? [] : children;
      for (const child of children) {
        visit(child, level + 1);
      }
    }

    if (this._rdr_treeAllData) {
      // With one level, a hidden root at 0 is open and shows its children closed, while a visible
      // root at 1 is closed itself.
      visit(this._rdr_treeAllData, this._rdr_treeAllData.isHidden ? 0 : 1);
    }
  }

  private _settings(): TreeSettings {
    const { pointRadius, lineShape, clickAble, label } = this._props;
    // Without a matching style an empty one lets the defaults apply. Colours that stay undefined
    // get theirs when a node is drawn.
    const [text, line, point] = ['v-text', 'v-link', 'v-pointItem'].map(
      (name) => this._styleManager?.query(name) ?? new ElementStyle(),
    );

    return {
      pointRadius,
      lineShape,
      clickAble,
      hasLabels: label?.visible !== false,
      labelOffset: LABEL_OFFSET,
      labelRealStyle: {
        'font-size': Number.parseFloat(text['font-size']) || FONT.size,
        'font-weight': text['font-weight'] ?? FONT.weight,
        'font-family': text['font-family'] ?? FONT.family,
      },
      pointBorderColor: point.stroke ?? '#ffffff',
      pointColor: point.fill,
      labelColor: text.fill,
      lineColor: line.stroke,
      duration: this._isToggling ? DURATION : 0,
    };
  }
}

export default Tree;

import './ActionButton.ts';
import './ElementAttribute.ts';
import './NodeImage.ts';
import type { CheckBox } from '../../../../m/CheckBox.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { HeaderCheckboxState } from '../library.ts';
import draw from './drawing/draw.ts';
import { ElementBase } from './ElementBase.ts';
import type { Graph } from './Graph.ts';
import type { Group } from './Group.ts';
import headerCheckBox from './headerCheckBox.ts';
import type { Line } from './Line.ts';
import markerClasses from './markerClasses.ts';
import NodeRenderer from './NodeRenderer.ts';
import collapsing, { type ExpandState } from './node/collapsing.ts';
import htmlNode from './node/htmlNode.ts';
import { NodeButtons } from './node/NodeButtons.ts';
import nodeFacts from './node/nodeFacts.ts';
import nodeLabels from './node/nodeLabels.ts';
import nodeLooks, { type LookVariant } from './node/nodeLooks.ts';
import nodeMetadata from './node/nodeMetadata.ts';
import nodeSize from './node/nodeSize.ts';
import nodeTexts, { type TextDimensions, type WrappedText } from './node/nodeTexts.ts';
import svgContent, { type Content, type ContentText } from './node/svgContent.ts';
import svgNode from './node/svgNode.ts';
import svgShape, { type Point } from './node/svgShape.ts';
import type { Lines } from './node/wrapText.ts';
import type { CopyDrawing, Drawing } from './SvgBase.ts';

const { SELECT_CLASS, HIGHLIGHT_CLASS } = markerClasses;

export interface NodeDrawing extends CopyDrawing {
  /** Draws the node into a map of the graph. */
  mapRender?: boolean;
  /** Draws what decides on the size. The caller closes the group. */
  sizeDetermination?: boolean;
}

/**
 * A node of a graph: a box, a circle, or a shape that the application draws in a subclass. That overrides
 * `renderContent`, and `calculateSizes` for its size; or `renderItemContent` for what is in a box or circle.
 */
export class Node extends ElementBase {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.Node', {
      metadata: nodeMetadata,
      renderer: NodeRenderer,
    });
  }

  // relations, set by the graph. Who is joined by two lines is listed twice
  declare aChildren: Node[];
  declare aParents: Node[];
  declare aLines: Line[];
  declare aParentLines: Line[];
  declare _oGroup: Group | undefined;
  /** In layouts with lanes. */
  declare _iGroupIndex: number;

  // measured before each layout; 0 while unknown
  declare _iCircleSize: number;
  declare _iTitleHeight: number | undefined;
  declare _iLabelAttrWidth: number;
  declare _aTitleLines: Lines;
  declare _aDescriptionLines: Lines;
  /** Label and value of each. */
  declare _aAttributeTexts: string[][];

  declare _oExpandState: ExpandState;
  declare _bIsHidden: boolean;
  /** Hidden by a collapsed node above it; undefined until the node is first drawn. */
  declare _bIsCollapsedAway: boolean | undefined;
  declare _bActionButtonsRendered: boolean;
  declare _buttons: NodeButtons;

  constructor(...args: Arguments<Node>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._oExpandState = 'Expanded';
    this._bIsHidden = this._bActionButtonsRendered = false;
    this._iGroupIndex = -1;
    this._buttons = new NodeButtons(this);
    this._clearChildren();
    this._resetDimensions();
  }

  _clearChildren(): void {
    this.aChildren = [];
    this.aParents = [];
    this.aLines = [];
    this.aParentLines = [];
    this._oGroup = undefined;
  }

  getChildLines(): Line[] {
    return this.aLines;
  }

  getParentLines(): Line[] {
    return this.aParentLines;
  }

  override _isIgnored(): boolean {
    return super._isIgnored() || this._oGroup?.getVisible() === false;
  }

  /** Whether a collapsed group, its own or one around that, stands for the node. */
  _isInCollapsedGroup(): boolean {
    return !!this._getShownGroup();
  }

  /** The collapsed group that stands for the node, if any. None does where groups are not drawn. */
  _getShownGroup(): Group | undefined {
    return this._getGraph()?._isLayered() ? this._oGroup?._getShownGroup() : undefined;
  }

  // place and size

  setX(x: number): this {
    return this._move('x', x);
  }

  setY(y: number): this {
    return this._move('y', y);
  }

  /** Layouts move nodes, which draws nothing anew. The graph knows whose place it is that has changed. */
  _move(axis: 'x' | 'y', value: number): this {
    const before = this.getProperty(axis);
    this.setProperty(axis, value, true);
    if (this.getProperty(axis) !== before) {
      this._getGraph()?._onNodeMoved();
    }
    return this;
  }

  override _isSelected(): boolean {
    return this.getSelected();
  }

  _getPosition(): Point {
    return { x: this.getX() ?? 0, y: this.getY() ?? 0 };
  }

  _resetDimensions(): void {
    this._iWidth = this._iHeight = this._iCircleSize = 0;
    this._iLabelAttrWidth = 0;
    this._aTitleLines = [[]];
    this._aDescriptionLines = [[]];
    this._aAttributeTexts = [];
  }

  _setupWidthAndHeight(): void {
    nodeSize.setUp(this);
  }

  /** Runs while the measuring rendering is in the document; the final size follows from what is set here. */
  calculateSizes(): void {
    nodeSize.applyMaxWidth(this);
    nodeTexts.wrapAll(this);
    this._iHeight = this._isCustom() ? this._iHeight : 0;
  }

  /** Takes the size of a node that is an element of the page. */
  _setupDivDimensions(): void {
    nodeSize.takeFromPage(this);
  }

  /** Breaks a text of the application's own drawing into lines. */
  computeTextDimensions(options: WrappedText): TextDimensions | undefined {
    return nodeTexts.measure(this, options);
  }

  override _isBox(): boolean {
    return this.getShape() === 'Box';
  }

  _isCircle(): boolean {
    return this.getShape() === 'Circle';
  }

  _isCustom(): boolean {
    return this.getShape() === 'Custom';
  }

  /** The diameter; of another shape, that of the circle that fits into it. */
  _getCircleSize(): number {
    return this._iCircleSize || Math.min(this._iWidth, this._iHeight);
  }

  /** The top left corner of the square around the circle. */
  _getCirclePosition(): Point {
    const { x, y } = this._getPosition();
    return { x: x + (this._iWidth - this._getCircleSize()) / 2, y };
  }

  /** How far the shape reaches, without the texts around it. */
  _getShapeSize(isHorizontal: boolean): number {
    const size = this._isCircle() ? this._iCircleSize : this.getCoreNodeSize();
    return size || (isHorizontal ? this._iWidth : this._iHeight);
  }

  getCenterPosition(): Point {
    const { x, y } = this._isBox() ? this._getPosition() : this._getCirclePosition();
    const size = this._getCircleSize();
    return this._isBox()
      ? { x: x + this._iWidth / 2, y: y + this._iHeight / 2 }
      : { x: x + size / 2, y: y + size / 2 };
  }

  /** Top left and bottom right corner of the shape. */
  _getContentRect(): { p1: Point; p2: Point } {
    const isCircle = this._isCircle();
    const p1 = isCircle ? this._getCirclePosition() : this._getPosition();
    const width = isCircle ? this._iCircleSize : this._iWidth;
    const height = isCircle ? this._iCircleSize : this._iHeight;
    return { p1, p2: { x: p1.x + width, y: p1.y + height } };
  }

  _isOnScreen(left: number, right: number, top: number, bottom: number): boolean {
    const { p1, p2 } = this._getContentRect();
    return p1.x >= left && p2.x <= right && p1.y >= top && p2.y <= bottom;
  }

  // drawing

  override _render(options: NodeDrawing = {}): string {
    const { mapRender, sizeDetermination } = options;
    const isAway = !sizeDetermination && this._isInCollapsedGroup();
    if (this._isIgnored() || isAway) {
      return '';
    }
    return this._draw(options, (rm) => {
      if (this._isHtml()) {
        htmlNode.render(this, rm, !!mapRender);
      } else {
        svgNode[sizeDetermination ? 'renderForSize' : 'render'](this, rm);
      }
    });
  }

  /** A custom shape, or in the page all that a node shows. What is not written is answered as markup. */
  renderContent(options: Drawing): string {
    return draw.on(options.renderManager, (rm) => {
      if (this._isHtml()) {
        htmlNode.content(this, rm);
      }
    });
  }

  /** Icon and texts of a box or a circle in the picture. */
  renderItemContent(options: Drawing): string {
    return draw.on(options.renderManager, (rm) =>
      svgContent[this._isBox() ? 'ofBox' : 'ofCircle'](this, rm),
    );
  }

  /** The mark of a node that hides others, at a place in the node. */
  renderStatusIcon(options: Content & { size?: number; iconSize?: number }): string {
    const { x = 0, y = 0, size, iconSize, renderManager } = options;
    const node = this._getPosition();
    const at = { x: node.x + x, y: node.y + y };
    return draw.on(renderManager, (rm) => svgShape.mark(this, at, rm, size, iconSize));
  }

  /** Texts of an application's own drawing, at a place in the node. */
  renderText(options: ContentText): string {
    return draw.on(options.renderManager, (rm) => svgContent.text(this, options, rm));
  }

  renderIcon(options: Content & { icon: string }): string {
    const { icon, x = 0, y = 0, attributes, renderManager } = options;
    const node = this._getPosition();
    const place = { x: node.x + x, y: node.y + y, 'font-family': 'KAW-icons' };
    return this._renderIcon({ icon, attributes: { ...attributes, ...place }, renderManager });
  }

  /** The places of the buttons beside a node of the page. */
  renderHtmlActionButtons(options: Drawing): string {
    return draw.on(options.renderManager, (rm) => htmlNode.actionButtons(this, rm));
  }

  override _afterRendering(): void {
    if (this._isInCollapsedGroup()) {
      return;
    }
    this._setupEvents();
    collapsing.showElement(this);
    collapsing.markState(this);
    this._buttons.remove();
    this._removeFromInvalidatedControls();
    if (this.getSelected()) {
      this.showActionButtons(true);
    }
    this.toggleStyleClass('kawMPointer', nodeFacts.isInteractive(this));
  }

  _isHtml(): boolean {
    return !!this._getGraph()?._isUseNodeHtml();
  }

  setHeaderCheckBoxState(state: HeaderCheckboxState): this {
    this._setHeaderCheckBoxState(state);
    return this;
  }

  override _getHeaderCheckbox(): CheckBox {
    return headerCheckBox.of(this);
  }

  // what the user does

  _setupEvents(): void {
    const wrapper = this.getDomRef('wrapper');
    if (wrapper) {
      wrapper.onmouseover = () => this._setHovered(true);
      wrapper.onmouseout = () => this._setHovered(false);
      wrapper.onclick = (event) => {
        event.preventDefault();
        if (event.button === 0 && !headerCheckBox.isTarget(event)) {
          this._onClick(event.ctrlKey);
        }
      };
    }
  }

  _onClick(isControlPressed: boolean): void {
    const wasSelected = this.getSelected();
    const showsButtons = this.firePress();

    this._getGraph()?._selectNode({
      element: this,
      forceFocus: true,
      renderActionButtons: showsButtons && !wasSelected,
      preventDeselect: isControlPressed,
    });
    if (!this.getSelected()) {
      this.getDomRef()?.classList.add(HIGHLIGHT_CLASS);
      this._setStatusColors('Hover');
    }
  }

  _setHovered(isHovered: boolean): void {
    if (!this.getSelected()) {
      this._setStatusColors(isHovered ? 'Hover' : '');
    }
  }

  /** Selects the node without drawing it again. */
  setSelected(isSelected: boolean): this {
    this.setProperty('selected', isSelected, true);
    const graph = this._getGraph();
    if (graph) {
      this._setStatusColors(this.getSelected() ? 'Selected' : '');
      this.getDomRef()?.classList.toggle(SELECT_CLASS, this.getSelected());
      graph._noteSelected(this);
    }
    return this;
  }

  /** Hides what lies below the node, or shows it. */
  setCollapsed(isCollapsed: boolean): this {
    this.setProperty('collapsed', isCollapsed, true);
    collapsing.collapse(this, this.getCollapsed());

    const graph = this._getGraph();
    graph?._setupKeyboardNavigation();
    if (this.getCollapsed() && graph?._isLayedOut() && !this._hasFocus()) {
      graph.setFocus({ item: this });
    }
    return this;
  }

  setHidden(isHidden: boolean): void {
    collapsing.setHidden(this, isHidden);
    this._getGraph()?._setupKeyboardNavigation();
  }

  isHidden(): boolean {
    return this._bIsHidden;
  }

  showActionButtons(areShown: boolean): void {
    this._buttons.show(areShown);
  }

  hasVisibleActionButtons(): boolean {
    return this._buttons.areVisible();
  }

  getEnabledActionButtons(): HTMLElement[] {
    return this._buttons.getEnabled();
  }

  /** Shows the details beside their button. */
  _detailClick(opener: Element | null): void {
    this._getGraph()?._tooltip.openDetail({ item: this, opener });
  }

  // looks and labels

  _setStatusColors(variant: LookVariant): void {
    nodeLooks.setStatusColors(this, variant);
  }

  override _setFocus(hasFocus: boolean): void {
    super._setFocus(hasFocus);
    nodeLooks.setFocusColor(this, hasFocus);
  }

  _setNodeOpacity(isShaded: boolean): void {
    nodeLooks.setShaded(this, isShaded);
  }

  /** The text that stands for the node elsewhere. */
  _getLabel(): string {
    return this.getTitle() || this.getAltText() || '';
  }

  _getAccessibilityLabel(graph: Graph | null = this._getGraph()): string {
    return nodeLabels.ofNode(this, graph);
  }

  _getActionButtonTitle(button: Element, graph: Graph | null = this._getGraph()): string {
    return nodeLabels.ofButton(button, graph);
  }
}
export default Node;

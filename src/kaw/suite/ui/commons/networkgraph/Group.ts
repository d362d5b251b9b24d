import './ElementAttribute.ts';
import type { CheckBox } from '../../../../m/CheckBox.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { HeaderCheckboxState } from '../library.ts';
import getText from '../util/getText.ts';
import { ElementBase } from './ElementBase.ts';
import GroupRenderer from './GroupRenderer.ts';
import groupDrawing from './group/groupDrawing.ts';
import groupMetadata from './group/groupMetadata.ts';
import headerCheckBox from './headerCheckBox.ts';
import type { Line } from './Line.ts';
import type { Node } from './Node.ts';
import type { CopyDrawing } from './SvgBase.ts';

/** The buttons of a group's header, as the graph's focus names them. */
const BUTTONS = { MENU: 'menu', COLLAPSE: 'collapse' } as const;
export type GroupButton = (typeof BUTTONS)[keyof typeof BUTTONS];

const CLASS = 'kawSuiteUiCommonsNetworkGroup';
const BUTTON_FOCUS_CLASS = 'kawSuiteUiCommonsNetworkGroupButtonFocused';

/** Nodes of a graph that belong together. Groups may lie in each other. */
export class Group extends ElementBase {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.Group', {
      metadata: groupMetadata,
      renderer: GroupRenderer,
    });
  }

  static BUTTONS = BUTTONS;

  // set by the graph
  declare aNodes: Node[];
  declare aChildGroups: Group[];
  declare _oParentGroup: Group | undefined;
  declare _oTopParentGroup: Group | undefined;
  /** 0 for a group that lies in no other. */
  declare _iNestedLevel: number;
  declare _bIsSwimLane: boolean;
  /** Of two columns that face each other, 0 is the first. */
  declare _iTopGroupIndex: number;

  /** The collapsed group around this one that hides it. */
  declare _oCollapsedByParent: Group | null;
  declare _bIsHidden: boolean;
  /** What lies above its nodes has yet to learn that these were hidden or shown. */
  declare _bNeedParentProcessing: boolean;

  constructor(...args: Arguments<Group>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._iWidth = this._iHeight = 0;
    this._oCollapsedByParent = null;
    this._bIsHidden = this._bIsSwimLane = this._bNeedParentProcessing = false;
    this._clearChildren();
  }

  _clearChildren(): void {
    this.aNodes = [];
    this.aChildGroups = [];
    this._oParentGroup = this._oTopParentGroup = undefined;
    this._iNestedLevel = this._iTopGroupIndex = 0;
  }

  getNodes(): Node[] {
    return this.aNodes;
  }

  /** The lines between its nodes. */
  getChildLines(): Line[] {
    const lines = this.aNodes.flatMap((node) => node.aLines);
    return lines.filter((line) => line.getToNode()?._oGroup === this);
  }

  /** Whether none of its nodes takes part in the graph. It needs no place then. */
  _isEmpty(): boolean {
    return this.aNodes.every((node) => node._isIgnored());
  }

  _hasVisibleNodes(): boolean {
    return this.aNodes.some((node) => !node.isHidden());
  }

  /** The outermost collapsed group that is seen in place of this one; none while nothing is collapsed. */
  _getShownGroup(): Group | undefined {
    return this._oCollapsedByParent?._getShownGroup() ?? (this.getCollapsed() ? this : undefined);
  }

  // place

  setX(x: number): this {
    return this.setProperty('x', x, true);
  }

  setY(y: number): this {
    return this.setProperty('y', y, true);
  }

  /** Of two columns that face each other, only the names are drawn. */
  _isColumn(): boolean {
    return this._iNestedLevel === 0 && !!this._getGraph()?._isTwoColumnsLayout();
  }

  /** Of one side. */
  _getBorderSize(): number {
    return 1;
  }

  /** A lane is vertical where the graph flows from side to side. */
  _isVerticalSwimLane(): boolean {
    return this._bIsSwimLane && !this._isTopBottom();
  }

  _isCollapsedSwimLane(): boolean {
    return this._bIsSwimLane && this.getCollapsed();
  }

  _isOnScreen(left: number, right: number, top: number, bottom: number): boolean {
    const [x, y] = [this.getX() ?? 0, this.getY() ?? 0];
    return x >= left && x <= right && y >= top && y <= bottom;
  }

  // drawing

  override _render(options: CopyDrawing = {}): string {
    return this._draw(options, (rm) => groupDrawing.render(this, rm));
  }

  _getGroupClass(): string {
    return [
      CLASS,
      this._getStatusClass(),
      this.getCollapsed() ? `${CLASS}Collapsed` : `${CLASS}Expanded`,
      this._bIsSwimLane ? `${CLASS}SwimLane` : `${CLASS}Classic`,
      this._isVerticalSwimLane() && `${CLASS}VerticalSwimLane`,
      this._isTopBottom() && `${CLASS}TopBottom`,
      ...(this.aCustomStyleClasses ?? []),
    ]
      .filter(Boolean)
      .join(' ');
  }

  setHeaderCheckBoxState(state: HeaderCheckboxState): this {
    this._setHeaderCheckBoxState(state);
    return this;
  }

  override _getHeaderCheckbox(): CheckBox {
    return headerCheckBox.of(this);
  }

  override _afterRendering(): void {
    this._setupEvents();
    this._showElement();
    const box = this.getDomRef()?.querySelector(headerCheckBox.SELECTOR);
    box?.setAttribute('aria-label', this.getTitle() ?? '');
    this._removeFromInvalidatedControls();
  }

  // what the user does

  _setupEvents(): void {
    const header = this.getDomRef('header');
    const menu = this.getDomRef('menu');
    const collapse = this.getDomRef('collapse');
    if (!header || !menu || !collapse) {
      return;
    }
    // the buttons lie in the header, and press it no more than the check box does
    header.onclick = (event) => {
      const isButton = [menu, collapse].some((button) => button.contains(event.target as Element));
      if (!isButton && !headerCheckBox.isTarget(event)) {
        this._getGraph()?.setFocus({ item: this });
        this.firePress();
      }
    };
    menu.onclick = () => {
      this._showDetail();
      this._getGraph()?.setFocus({ item: this, button: BUTTONS.MENU });
      this._setMenuButtonFocus(false);
    };
    collapse.onclick = () => {
      this._collapse();
      this._getGraph()?.setFocus({ item: this, button: BUTTONS.COLLAPSE });
    };
    for (const icon of header.querySelectorAll<HTMLElement>(`.${CLASS}HeaderMenuIcon`)) {
      icon.onmouseover = () => groupDrawing.paintMenu(this, icon, true);
      icon.onmouseout = () => groupDrawing.paintMenu(this, icon, false);
    }
  }

  /** Opens the tooltip, unless the application does something else. */
  _showDetail(): void {
    if (this.fireShowDetail()) {
      this._openDetail();
    }
  }

  _openDetail(): void {
    this._getGraph()?._tooltip.openDetail({ item: this, opener: this.getDomRef('menu') });
  }

  _collapse(): void {
    this._setCollapsed(!this.getCollapsed());
  }

  _setMenuButtonFocus(hasFocus: boolean): void {
    this.getDomRef('menu')?.classList.toggle(BUTTON_FOCUS_CLASS, hasFocus);
  }

  _setCollapseButtonFocus(hasFocus: boolean): void {
    this.getDomRef('collapse')?.classList.toggle(BUTTON_FOCUS_CLASS, hasFocus);
  }

  // collapsing

  setCollapsed(isCollapsed: boolean): this {
    this._setCollapsed(isCollapsed);
    return this;
  }

  /** What gets hidden is no longer selected. The graph is laid out again. */
  _setCollapsed(isCollapsed: boolean, isForced = false): void {
    if (this.getCollapsed() === !!isCollapsed && !isForced) {
      return;
    }
    this.setProperty('collapsed', isCollapsed, true);
    const items = this.getCollapsed() ? this._deselectContent() : [];
    this._markNested(this, this.getCollapsed());

    const graph = this._getGraph();
    if (items.length > 0) {
      graph?.fireSelectionChange({ items });
    }
    if (graph?._isLayedOut()) {
      graph.invalidate();
    }
  }

  /** Of this group and of those directly in it. */
  _deselectContent(): (Node | Line)[] {
    const selected = [this, ...this.aChildGroups].flatMap((group) => [
      ...group.aNodes.filter((node) => node.getSelected()),
      ...group.getChildLines().filter((line) => line.getSelected() && line._isInCollapsedGroup()),
    ]);
    for (const item of selected) {
      item.setSelected(false);
    }
    return selected;
  }

  /** A group that another one hides already stays with that. */
  _markNested(root: Group, isCollapsed: boolean): void {
    for (const group of this.aChildGroups) {
      group._markNested(root, isCollapsed);
      if (!group._oCollapsedByParent || group._oCollapsedByParent === root) {
        group._oCollapsedByParent = isCollapsed ? root : null;
      }
    }
  }

  // visibility

  isHidden(): boolean {
    return this._bIsHidden;
  }

  setHidden(isHidden: boolean): void {
    this._bIsHidden = isHidden;
    this._showElement();
  }

  /** Follows a node that was hidden or shown. */
  _hideShow(isHidden: boolean): void {
    this.setHidden(isHidden);
  }

  override setVisible(isVisible: boolean): this {
    this.setProperty('visible', isVisible);
    if (this._getGraph()?._isLayedOut() && !this.getCollapsed()) {
      for (const node of this.aNodes) {
        const isShown = this.getVisible() && !node.isHidden();
        node.getDomRef()?.style.setProperty('display', isShown ? '' : 'none');
      }
    }
    return this;
  }

  _isVisible(): boolean {
    return this.getVisible() && !this._bIsHidden && !this._oCollapsedByParent;
  }

  _showElement(): void {
    this.getDomRef()?.style.setProperty('display', this._isVisible() ? '' : 'none');
  }

  // labels

  override _getAccessibilityLabel(): string {
    const title = this.getTitle() ?? '';
    return `${getText('NETWORK_GRAPH_GROUP')} ${title}`.trim();
  }
}
export default Group;

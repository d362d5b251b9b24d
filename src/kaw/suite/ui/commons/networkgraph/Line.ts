import './ActionButton.ts';
import './ElementAttribute.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { ArrowOrientation, ArrowPosition, Orientation } from '../library.ts';
import { Coordinate } from './Coordinate.ts';
import semanticColor from './drawing/semanticColor.ts';
import { ElementBase } from './ElementBase.ts';
import LineRenderer from './LineRenderer.ts';
import type { Point, Vector } from './layout/Geometry.ts';
import { LineButtons } from './line/LineButtons.ts';
import lineArrow from './line/lineArrow.ts';
import lineDrawing from './line/lineDrawing.ts';
import lineLabels from './line/lineLabels.ts';
import lineMetadata from './line/lineMetadata.ts';
import linePath from './line/linePath.ts';
import placeLine from './line/placeLine.ts';
import markerClasses from './markerClasses.ts';
import type { Node } from './Node.ts';
import type { CopyDrawing } from './SvgBase.ts';

/** Marks where a line leaves a collapsed lane. */
export interface Nipple extends Point {
  orientation: Orientation;
}

/** Such as a mouse event. */
interface LineClick {
  ctrlKey?: boolean;
  clientX: number;
  clientY: number;
  skipConversion?: boolean;
}

const CLASS = 'kawSuiteUiCommonsNetworkLine';
const LINE_CLASSES: Record<string, string | undefined> = {
  Dashed: 'kawSuiteUiCommonsNetworkDashedLine',
  Dotted: 'kawSuiteUiCommonsNetworkDottedLine',
};
/** From the line to each side of its focus outline. */
const FOCUS_OFFSET = 5;

/** A line between two nodes of a graph. */
export class Line extends ElementBase {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.Line', {
      metadata: lineMetadata,
      renderer: LineRenderer,
    });
  }

  // set by the graph
  declare _oFromNode: Node | undefined;
  declare _oToNode: Node | undefined;

  // set by layouts
  declare _aNipples: Nipple[];
  declare _oCentroid: Point | undefined;

  declare _bFocusRendered: boolean;
  declare _bIsHidden: boolean;
  declare _buttons: LineButtons;

  constructor(...args: Arguments<Line>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._bIsHidden = false;
    this._buttons = new LineButtons(this);
    this._resetLayoutData();
  }

  override exit(): void {
    this._buttons.hide();
  }

  // ends

  getFromNode(): Node | undefined {
    return this._oFromNode;
  }

  getToNode(): Node | undefined {
    return this._oToNode;
  }

  /** Tells the line from all others, also from those between the same nodes. */
  _getLineId(): string {
    return this.getId();
  }

  _isLoop(): boolean {
    return this.getFrom() === this.getTo();
  }

  override _isIgnored(): boolean {
    const ends = [this._oFromNode, this._oToNode];
    return super._isIgnored() || ends.some((node) => !node || node._isIgnored());
  }

  /** Whether one collapsed group stands for both ends, so that nothing is left of the line. */
  _isInCollapsedGroup(): boolean {
    const group = this._oFromNode?._getShownGroup();
    return !!group && group === this._oToNode?._getShownGroup();
  }

  override _isSelected(): boolean {
    return this.getSelected();
  }

  // points

  getSource(): Coordinate | undefined {
    return this.getCoordinates()[0];
  }

  /** The last point; a line with a single point has only its source. */
  getTarget(): Coordinate | undefined {
    return this.getCoordinates().slice(1).at(-1);
  }

  getBends(): Coordinate[] {
    return this.getCoordinates().slice(1, -1);
  }

  /** An axis that is not given stays as it was. */
  setSource(point: Partial<Point>): void {
    if (!this.getSource()) {
      this._insertPoint(0);
    }
    moveTo(this.getSource()!, point);
  }

  setTarget(point: Partial<Point>): void {
    if (this.getCoordinates().length < 2) {
      this._insertPoint(1);
    }
    moveTo(this.getCoordinates().at(-1)!, point);
  }

  addBend(point: Point): void {
    moveTo(this._insertPoint(Math.max(this.getCoordinates().length - 1, 1)), point);
  }

  clearBends(): void {
    this._removePoints(this.getBends());
  }

  _insertPoint(index: number): Coordinate {
    const point = new Coordinate();
    point._bIsOfLayout = true;
    this.insertAggregation('coordinates', point, index, true);
    return point;
  }

  _removePoints(points: Coordinate[]): void {
    for (const point of points) {
      this.removeAggregation('coordinates', point, true)?.destroy(true);
    }
  }

  /** Places a line that shares its nodes with no other. */
  _normalizePath(): void {
    placeLine(this);
  }

  _shift(offset: Point): void {
    for (const point of this.getCoordinates()) {
      const [x, y] = [point.getX() ?? Number.NaN, point.getY() ?? Number.NaN];
      moveTo(point, { x: x + offset.x, y: y + offset.y });
    }
    for (const nipple of this._aNipples) {
      nipple.x += offset.x;
      nipple.y += offset.y;
    }
  }

  /** Keeps the points that the application has given. */
  _resetLayoutData(): void {
    this._removePoints(this.getCoordinates().filter((point) => point._bIsOfLayout));
    this._aNipples = [];
    this._oCentroid = undefined;
    this._bFocusRendered = false;
  }

  _validateLayout(): boolean {
    return this.getCoordinates().every(
      (point) => Number.isFinite(point.getX()) && Number.isFinite(point.getY()),
    );
  }

  _getPoints(): Point[] {
    return this.getCoordinates().map((point) => ({ x: point.getX()!, y: point.getY()! }));
  }

  // drawing

  _isBothArrow(): boolean {
    return this.getArrowOrientation() === 'Both';
  }

  _isBothMiddleArrow(): boolean {
    return this._isBothArrow() && this.getArrowPosition() === 'Middle';
  }

  override _render(options: CopyDrawing = {}): string {
    const path = this._isIgnored() || this._isInCollapsedGroup() ? '' : this._createPath();
    return path ? this._draw(options, (rm) => lineDrawing.render(this, rm, path)) : '';
  }

  /** With an offset, the path beside the line. */
  _createPath(offset?: number): string | undefined {
    return linePath.create(this, offset);
  }

  _getLineClass(): string {
    return `${CLASS}Path ${LINE_CLASSES[this.getLineType()] ?? ''}`;
  }

  /** The piece of the line that carries the arrow. */
  _getArrowFragmentVector(position?: ArrowPosition): Vector {
    return lineArrow.fragment(this, position);
  }

  _getArrowPoints(orientation?: ArrowOrientation, position?: ArrowPosition): Point[] {
    return lineArrow.corners(this, orientation, position);
  }

  override _afterRendering(): void {
    this._bFocusRendered = false;
    this._setupEvents();
    this._showElement();
    this._removeFromInvalidatedControls();
  }

  // visibility

  /** A line is seen only together with both its ends. */
  isHidden(): boolean {
    const ends = [this._oFromNode, this._oToNode];
    return this._bIsHidden || ends.some((node) => node?.isHidden());
  }

  setHidden(isHidden: boolean): void {
    this._bIsHidden = isHidden;
    this._showElement();
  }

  /** Follows a node that was hidden or shown. */
  _hideShow(isHidden: boolean): void {
    this.setHidden(isHidden);
  }

  _showElement(): void {
    this.getDomRef()?.style.setProperty('display', this.isHidden() ? 'none' : '');
  }

  _isOnScreen(left: number, right: number, top: number, bottom: number): boolean {
    const { center, apex } = this._getArrowFragmentVector();
    const [x, y] = [(center.x + apex.x) / 2, (center.y + apex.y) / 2];
    return x >= left && x <= right && y >= top && y <= bottom;
  }

  // what the user does

  _setupEvents(): void {
    const area = this.getDomRef()?.querySelector<SVGElement>(`.${CLASS}InvisibleWrapper`);
    if (area) {
      area.onclick = (event) => this._click(event);
      area.onmouseover = () => this._setHovered(true);
      area.onmouseout = () => this._setHovered(false);
    }
  }

  /** With `skipConversion`, the point is in the coordinates of the graph already. */
  _click(options: LineClick): void {
    const { ctrlKey, clientX, clientY, skipConversion } = options;
    const graph = this._getGraph();
    if (!graph) {
      return;
    }
    const given = { x: clientX, y: clientY };
    const point = skipConversion ? given : graph.getCorrectMousePosition(given);
    const opener = graph._tooltip._getOpener(this, point);

    graph._selectLine({ element: this, forceFocus: true, preventDeselect: ctrlKey });
    const isAllowed = this.firePress({ opener, point });
    if (!isAllowed || !this.getSelected()) {
      return;
    }
    if (this.getActionButtons().length > 0) {
      this._buttons.show(point);
    } else {
      graph._tooltip.openDetail({ item: this, opener, point });
    }
  }

  /** Selects the line without drawing it again. */
  setSelected(isSelected: boolean): this {
    this._setStatusColors(isSelected ? 'Selected' : '');
    this.setProperty('selected', isSelected, true);
    this.getDomRef()?.classList.toggle(markerClasses.SELECT_CLASS, this.getSelected());

    const graph = this._getGraph();
    if (graph) {
      // only now the colours are those of a line that isn't selected
      this._setStatusColors(this.getSelected() ? 'Selected' : '');
      graph._noteSelected(this);
    }
    return this;
  }

  _setHovered(isHovered: boolean): void {
    this.getDomRef()?.classList.toggle(`${CLASS}Hovered`, isHovered);
  }

  override _setFocus(hasFocus: boolean): void {
    if (hasFocus) {
      this._renderFocusWrapper();
    }
    super._setFocus(hasFocus);
  }

  /** The outline on both sides of the line, which is seen while that has the focus. */
  _renderFocusWrapper(): void {
    const element = this.getDomRef();
    if (element && !this._bFocusRendered) {
      for (const offset of [FOCUS_OFFSET, -FOCUS_OFFSET]) {
        const d = this._createPath(offset);
        element.append(this._createElement('path', { d, class: `${CLASS}Focus` }));
      }
      this._bFocusRendered = true;
    }
  }

  showActionButtons(areShown: boolean): void {
    this._buttons[areShown ? 'show' : 'hide']();
  }

  /** Asked by buttons that have changed. */
  get _bActionButtonsRendered(): boolean {
    return this._buttons.areVisible();
  }

  _hasVisibleActionButtons(): boolean {
    return this._buttons.areVisible();
  }

  _getEnabledActionButtons(): HTMLElement[] {
    return this._buttons.getEnabled();
  }

  // looks and labels

  /** The colours of the line's custom status; without one, those of the style sheet count. */
  _setStatusColors(variant: '' | 'Selected'): void {
    const element = this.getDomRef();
    if (!element || !this._hasCustomStatus()) {
      return;
    }
    const border = this._getColor(`${variant}Border`);
    const fill = this._getColor(`${variant}Background`);
    const colored = `.${CLASS}Arrow, .${CLASS}Path, .${CLASS}Nipple`;
    for (const part of element.querySelectorAll<SVGElement>(colored)) {
      const isPath = part.classList.contains(`${CLASS}Path`);
      semanticColor.paint(part, 'stroke', semanticColor.isName(fill) ? fill : border);
      if (!isPath) {
        semanticColor.paint(part, 'fill', fill);
      }
    }
  }

  override _getAccessibilityLabel(): string {
    return lineLabels.ofLine(this);
  }

  /** Stands for the line in the suggestions of a search. */
  _createSuggestionHelpText(): string {
    return lineLabels.forSearch(this);
  }
}
export default Line;

/** An axis without a number stays. */
function moveTo(coordinate: Coordinate, { x, y }: Partial<Point>): void {
  if (isNumber(x)) {
    coordinate.setX(x);
  }
  if (isNumber(y)) {
    coordinate.setY(y);
  }
}

function isNumber(value: unknown): value is number {
  return typeof value === 'number' && !Number.isNaN(value);
}

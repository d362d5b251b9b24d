/*
 * Shows, places and hides the floating box of a chart's tooltip, inside one node that stays in the
 * container for reuse. A showing first formats the rows in place, then builds an empty box, and
 * then fills, styles, measures and places it, since the place depends on the size. The parts of
 * the current showing live in one object, whose identity tells a delayed drawing whether it is
 * still wanted. Positions come in as window coordinates, are freed of CSS scaling and end as
 * distances from the container's corner. The mode must be set before the box is built, because the
 * count, scrolling and margins depend on it.
 */
import Geometry, { type Size } from '../../../../../ui/dom/Geometry.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import type { Analysis } from '../../../../framework/common/semantic/styles.ts';
import { Selection } from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { Point } from '../../../../framework/interaction/events.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import scaleOf from '../../../../framework/interaction/scaleOf.ts';
import AlignToUtil from '../AlignToUtil.ts';
import { CloseButton } from './CloseButton.ts';
import display from './displaySettings.ts';
import placement, { type Limit } from './placement.ts';
import { TooltipContent } from './TooltipContent.ts';
import TooltipUtils from './TooltipUtils.ts';
import tableLines from './tableLines.ts';
import type {
  TooltipColors,
  TooltipMode,
  TooltipPosition,
  TooltipProperties,
  TooltipRecord,
} from './types.ts';

/**
 * A side that is left out counts as 0 when the box is placed.
 */
export type Padding = Partial<Record<'top' | 'right' | 'bottom' | 'left', number>>;

/** The parts of one showing. */
interface Showing {
  record: TooltipRecord;
  colors: TooltipColors;
  content: TooltipContent;
  box: Selection<HTMLElement>;
  main: Selection<HTMLElement>;
  extension: Selection<HTMLElement>;
  /**
   * Exists only if a finger was in use when the box was built.
   */
  closeButton?: CloseButton;
}

/** An application's `preRender` gets the area below the rows, its `postRender` the box. */
type Renderer = ((element: HTMLElement) => unknown) | null | undefined;

/**
 * This and AT_ORIGIN are each written as the whole style attribute, so that no padding, height
 * limit or forced style of an earlier showing survives into the next one.
 */
const PARKED = 'position:absolute;visibility:hidden;padding:0px;top:-65535px;left:-65535px';
/** An alignment is a displacement from the container's corner, so the box is measured there. */
const AT_ORIGIN =
  'position:absolute;top:0px;left:0px;z-index:1;display:flex;flex-direction:column;' +
  `width:max-content;white-space:nowrap;font-family:${display.fontFamily};` +
  `font-size:${display.fontSize}px;line-height:${display.lineHeight}px`;

/** The box that floats over a chart and tells of a data point, a range or a selection. */
export class Tooltip {
  private readonly _properties: TooltipProperties;
  /**
   * Outlives the single showing: hiding removes the box inside and parks this node.
   */
  private _div: Selection<HTMLElement> | undefined;
  private _mode: TooltipMode | undefined;
  /**
   * Undefined while there is no box. A drawing goes ahead only for the very object that stands
   * here.
   */
  private _showing: Showing | undefined;
  private _isShown = false;
  private _onClose: (() => void) | undefined;

  constructor(properties: TooltipProperties) {
    this._properties = properties;
  }

  /** Takes over the element that an earlier tooltip has left in the container. */
  createNode(container: HTMLElement | null | undefined): this {
    if (container) {
      const parent = new Selection(container);
      this._div =
        parent.child<HTMLElement>('v-m-tooltip') ??
        parent.append('div', { class: 'v-m-tooltip', style: PARKED });
    }
    return this;
  }

  /** Formats the record's rows in place, and shows them instead of what was shown. */
  showTooltip(
    record: TooltipRecord,
    analysis?: Analysis | null,
    isRTL = false,
    service?: InteractionService,
  ): void {
    // The node is missing before the first showing, and has no parent if the container was emptied
    // since. Both cases need a node in the container of this record.
    if (!this._div?.node.parentElement) {
      this.createNode(record.container);
    }
    // Set before anything else is built, because isActionMode and isInfoMode read it from here on.
    this._mode = record.mode;
    this._removeBox();
    // The rows are formatted even if the tooltip is switched off, so the caller finds texts in its
    // record either way. It has to come before _createBox, which makes the table lines from the
    // formatted values.
    this._formatRows(record, service);
    if (!this._div || !this._properties.get('tooltip.visible')) {
      return;
    }

    const showing = this._createBox(this._div, record, analysis, isRTL);
    const { preRender, postRender } = this._properties.get<Record<string, Renderer>>('tooltip');
    // The drawing may run long after this call. If another tooltip has been shown or this one
    // hidden by then, _showing is a different object or undefined, and nothing is drawn.
    const draw = () => showing === this._showing && this._draw(this._div!, showing);

    this._showing = showing;
    this._isShown = true;
    // The application fills the extension before the drawing, because _draw drops an extension
    // without children and measures the box with whatever is in it. Only a selection's tooltip
    // offers this.
    const prepared = this.isActionMode() && preRender?.(showing.extension.node);
    if (isThenable(prepared)) {
      prepared.then(draw);
    } else {
      draw();
    }
    // Does not wait for a promise from preRender; in that case the application gets the box before
    // its table is drawn.
    postRender?.(showing.box.node);
  }

  /** With a mode, it hides only a tooltip of that mode. */
  hideTooltip(mode?: TooltipMode | null): void {
    // While an action tooltip is up, a call with 'infoMode' changes nothing; a call without a mode
    // hides whatever is there.
    if (!mode || mode === this._mode) {
      this._removeBox();
      this._div?.attr('style', PARKED);
      this._mode = undefined;
      this._isShown = false;
    }
  }

  isShown(): boolean {
    return this._isShown;
  }

  isActionMode(): boolean {
    return this._mode === 'actionMode';
  }

  isInfoMode(): boolean {
    return this._mode === 'infoMode';
  }

  /** Called when the user taps the close button. */
  onClose(callback: () => void): void {
    this._onClose = callback;
  }

  /** In place. */
  protected _formatRows(record: TooltipRecord, service?: InteractionService): void {
    TooltipUtils.format(record, this._properties, service);
  }

  /** A lasso goes on beneath it. */
  protected _letsPointerThrough(record: TooltipRecord): boolean {
    return record.data?.rangeSelectionStage === 'inLasso';
  }

  /** The clear margins around a box of that size. */
  _getPadding(_limit: Limit, _position: TooltipPosition, _size: Size): Padding {
    // These margins are padding of the outer node, not of the visible box, so they belong to the
    // area that takes the pointer.
    return this.isActionMode() ? { top: display.paddingTop, bottom: display.paddingBottom } : {};
  }

  /** The top left corner in client coordinates. The size includes the margins. */
  _calculateDesktopPos(limit: Limit, position: TooltipPosition, size: Size): Point {
    return placement.onDesktop(limit, position, size, this.isInfoMode());
  }

  _calculateMobilePos(limit: Limit, position: TooltipPosition, size: Size): Point {
    return placement.onTouchDevice(limit, position, size);
  }

  private _removeBox(): void {
    this._showing?.box.remove();
    this._showing = undefined;
  }

  private _createBox(
    div: Selection<HTMLElement>,
    record: TooltipRecord,
    analysis: Analysis | null | undefined,
    isRTL: boolean,
  ): Showing {
    const language = LangManager.current();
    // The codes are compared as beginnings, so a language with a region added to its code is
    // matched too.
    const direction = Constants.RTL_LANG.some((code) => language.startsWith(code)) ? 'rtl' : null;
    const colors = colorsOf(this._properties);
    const lines = tableLines(record.data ?? [], analysis?.dataName);
    const { selectedNumber: count = 0 } = record;
    // The count is told only for a selection, and only where it adds something: with 3 points it
    // is shown, with 1 point and some rows it is left out, and with 1 point and no rows it is
    // shown, as the box would otherwise be empty.
    const content = new TooltipContent({
      lines,
      count: this.isActionMode() && (count > 1 || lines.length === 0) ? count : undefined,
      colors,
      canScroll: this.isActionMode(),
      isRTL,
      showsFullText: !this._properties.get('tooltip.layinChart'),
      room: roomOf(record),
    });

    const box = div.append('div', { class: 'v-background' });
    const main = box.append('div', { class: 'v-tooltip-mainDiv' });
    const closeButton = pointerInUse.isFinger()
      ? new CloseButton(box, () => this._close())
      : undefined;
    // Takes the pointer itself, so that its content still reacts when the node around it is set to
    // let the pointer through.
    const extension = box.append('div', {
      class: 'v-tooltip-extension',
      style: 'position:relative;display:block;margin-top:10px;pointer-events:auto',
    });

    main.styles({ position: 'relative', direction });
    closeButton?.element.style('direction', direction);
    return { record, colors, content, box, main, closeButton, extension };
  }

  private _close(): void {
    // The callback runs while the tooltip still counts as shown and its mode can still be asked
    // for.
    this._onClose?.();
    this.hideTooltip();
  }

  private _draw(div: Selection<HTMLElement>, showing: Showing): void {
    const { record, colors, content, box, extension } = showing;

    // Even when empty it would add its top margin of 10 pixels to the box.
    if (!extension.node.hasChildNodes()) {
      extension.remove();
    }
    content.draw(showing.main);
    box.styles({
      'background-color': colors.background,
      'border-color': colors.border,
      'border-style': 'solid',
      'border-width': `${display.borderWidth}px`,
      'border-radius': `${display.borderRadius}px`,
      'box-shadow': display.boxShadow,
      'overflow-x': 'hidden',
      'overflow-y': 'auto',
      padding: `${display.padding.y}px ${display.padding.x}px`,
    });
    // Must come before _place: the node has to be unparked, at the corner and without padding when
    // its size is read, and the limit on its height has to be in force.
    div.attr('style', AT_ORIGIN).styles({
      color: colors.measureValue,
      'max-height': content.maxHeight ? `${content.maxHeight}px` : null,
      'pointer-events': this._letsPointerThrough(record) ? 'none' : null,
    });
    this._place(div, showing);
  }

  private _place(div: Selection<HTMLElement>, showing: Showing): void {
    const { record, content, closeButton, colors } = showing;
    const { forceStyle = {} } = record;
    const position = unscaler(record.container)(record.position ?? { x: 0, y: 0 });
    // Read before the margins are set, so this is the size of the box alone. A width of 0 means
    // that the document has no layout to offer, and the size is then worked out from the texts.
    const { offsetWidth, offsetHeight } = div.node;
    const bare = offsetWidth
      ? { width: offsetWidth, height: offsetHeight }
      : content.estimateSize();
    const limit = this._getLimit(record.container);
    const { top = 0, right = 0, bottom = 0, left = 0 } = this._getPadding(limit, position, bare);

    // The record's own styles come last and may replace the margins, so the padding is read back
    // from the node rather than taken from the four numbers. A box of 200 by 100 with 4 pixels
    // above and below gives a size of 200 by 108.
    div.style('padding', `${top}px ${right}px ${bottom}px ${left}px`).styles(forceStyle);
    const pad = (side: keyof Padding) => Number.parseFloat(div.style(`padding-${side}`)) || 0;
    const size = {
      width: bare.width + pad('left') + pad('right'),
      height: bare.height + pad('top') + pad('bottom'),
    };
    // Both ways give a distance from the container's corner. Aligning measures the node where it
    // now stands, so left and top may only be written afterwards.
    const { x = 0, y = 0 } = position.alignTo
      ? align(div.node, position.alignTo)
      : this._besidePoint(record.container, limit, position, size);

    div.styles({
      left: `${Math.round(x + (position.offset?.x ?? 0))}px`,
      top: `${Math.round(y + (position.offset?.y ?? 0))}px`,
      visibility: 'visible',
    });
    // The right end of the box without its margins, at its upper edge: for the box of 200 by 108
    // above, that is x 200 and y 4.
    closeButton?.draw({ x: size.width - pad('right'), y: pad('top') }, colors);
  }

  private _besidePoint(
    container: Element,
    limit: Limit,
    point: TooltipPosition,
    size: Size,
  ): Point {
    // The placement works in window coordinates, while left and top of the node count from the
    // container.
    const origin = Geometry.boxOf(container);
    const { x, y } = pointerInUse.isFinger()
      ? this._calculateMobilePos(limit, point, size)
      : this._calculateDesktopPos(limit, point, size);

    return { x: x - origin.x, y: y - origin.y };
  }

  private _getLimit(container: HTMLElement): Limit {
    // Kept inside the chart, the box is limited by the chart's size, counted from the container's
    // corner. Otherwise the limit is the window.
    if (this._properties.get('tooltip.layinChart')) {
      const { x, y } = Geometry.boxOf(container);
      const { width, height } = chartSizeOf(container);
      return { top: y, left: x, bottom: y + height, right: x + width };
    }
    // The edges of the window go through the same conversion as the point, or the two could not be
    // compared. With the container's corner at x 100 and a scale of 2, a window from 0 to 1000
    // becomes 50 to 550.
    const { documentElement: page, body } = document;
    const unscale = unscaler(container);
    const { x: left, y: top } = unscale({ x: 0, y: 0 });
    const { x: right, y: bottom } = unscale({
      x: page.clientWidth || body.clientWidth,
      y: page.clientHeight || body.clientHeight,
    });
    return { top, left, bottom, right };
  }
}

export default Tooltip;

function isThenable(value: unknown): value is PromiseLike<unknown> {
  return typeof (value as Partial<PromiseLike<unknown>> | undefined)?.then === 'function';
}

/**
 * From places in the window to where they would be if no CSS transform scaled the chart: a tooltip's own
 * place and size count within that. The container's corner stays.
 */
function unscaler(container: HTMLElement): <P extends Point>(point: P) => P {
  // The distance from the corner is divided by the scale: with the corner at x 100 and a scale of
  // 2, a point at 300 lands at 200. Other fields of the point, such as offset and alignTo, are
  // passed on as they are.
  const { x, y } = Geometry.boxOf(container);
  const scale = scaleOf(container.parentElement ?? container);

  return (point) => ({
    ...point,
    x: x + (point.x - x) / scale.x,
    y: y + (point.y - y) / scale.y,
  });
}

function colorsOf(properties: TooltipProperties): TooltipColors {
  // An empty text or null becomes undefined, so a colour that is not set has a single form.
  const read = (path: string) => properties.get<string | null>(`tooltip.${path}`) || undefined;

  return {
    background: read('background.color'),
    border: read('background.borderColor'),
    dimensionLabel: read('bodyDimensionLabel.color'),
    dimensionValue: read('bodyDimensionValue.color'),
    measureLabel: read('bodyMeasureLabel.color'),
    measureValue: read('bodyMeasureValue.color'),
    separationLine: read('separationLine.color'),
    footerLabel: read('footerLabel.color'),
    closeButtonBackground: read('closeButton.backgroundColor'),
    closeButtonBorder: read('closeButton.borderColor'),
  };
}

/** The container takes no room itself, and carries the size of its chart. */
function chartSizeOf(container: HTMLElement): Size {
  // The attribute wins over the element's own size; text that is no number ends as 0, which the
  // content takes as unknown.
  const read = (name: string, own: number) => Number(container.getAttribute(name) ?? own) || 0;
  return {
    width: read('actualWidth', container.offsetWidth),
    height: read('actualHeight', container.offsetHeight),
  };
}

function roomOf({ container, root }: TooltipRecord): Size {
  // The height may exceed the chart's: with a chart of 300 and a parent of the root of 500, the
  // box may use its share of 500.
  const { width, height } = chartSizeOf(container);
  return { width, height: Math.max(height, root?.parentElement?.offsetHeight ?? 0) };
}

function align(div: HTMLElement, alignTo: NonNullable<TooltipPosition['alignTo']>): Partial<Point> {
  // Takes one alignment or a list. A source without an element is looked up by its selector inside
  // the tooltip, or else is the tooltip itself, so the content has to be drawn already.
  return AlignToUtil.calculate(
    [alignTo].flat().map(({ source, ...rest }) => {
      const dom = source.dom ?? (source.selector ? div.querySelector(source.selector) : div);
      return { ...rest, source: { ...source, dom } };
    }),
  );
}

import type Selection from '../../../framework/common/svg/Selection.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import PositionUtil from '../../../framework/common/util/PositionUtil.ts';
import UADetector from '../../../framework/common/util/UADetector.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import Edges from '../../layout/Edges.ts';
import metrics from '../../layout/metrics.ts';
import BaseComponent, { type ComponentOptions } from '../BaseComponent.ts';
import type { Edge, PreferredSize } from '../contracts.ts';
import ScrollbarPointer from './ScrollbarPointer.ts';

export interface ScrollbarOptions extends ComponentOptions {
  location?: 'legend';
}

/** What "scroll" carries. */
export interface ScrollEvent {
  /** Of the content: 0 or negative. */
  offset: number;
  reachMax: boolean;
}

const { SCROLLBAR } = metrics;
/** How long a bar stays on a touch screen, in milliseconds. */
const SHOWN_AFTER_RENDER = 1600;
const SHOWN_AFTER_SCROLL = 800;

/** A track with a thumb, whose position stands for the offset of some larger content. */
export class Scrollbar extends BaseComponent<unknown, ScrollbarOptions> {
  _position: Edge = 'bottom';
  _trackSize = 0;
  _contentSize = 0;
  _thumbSize = 0;
  _thumbPosition = 0;
  _maxThumbPosition = 0;
  _thumbSpace = Scrollbar.getThumbSpace(this._options.location);
  private _offsetRatio = 0;
  private _borderWidth = 0;
  /** From the track's edge to the thumb. */
  private _inset = 0;
  private _isExist = true;
  private _isShown = true;
  private _hideTimer: number | undefined;
  private _nodes: { group: Selection; track: Selection; thumb: Selection } | null = null;
  private readonly _pointer = new ScrollbarPointer(this);

  constructor(runtime: Runtime, options: ScrollbarOptions) {
    super(runtime, options);
    this._exposeMoreEvents('scroll');
  }

  /** The thickness of a bar. */
  static getThumbSpace(location?: string): number {
    if (UADetector.isMobile()) {
      return SCROLLBAR.MOBILE_THICKNESS;
    }
    return location === 'legend' ? SCROLLBAR.LEGEND_THICKNESS : SCROLLBAR.THICKNESS;
  }

  override setPosition(position: Edge): this {
    this._position = position;
    return this;
  }

  /** The visible length. */
  setTrackSize(length: number): this {
    this._trackSize = length;
    return this;
  }

  getTrackSize(): number {
    return this._trackSize;
  }

  setContentSize(length: number): this {
    this._contentSize = length;
    return this;
  }

  getContentSize(): number {
    return this._contentSize;
  }

  getThumbSize(): number {
    return this._thumbSize;
  }

  /** A bar that does not exist asks for no room and draws nothing. */
  isExist(): boolean;
  isExist(exists: boolean): this;
  isExist(exists?: boolean): boolean | this {
    if (exists === undefined) {
      return this._isExist;
    }
    this._isExist = exists;
    return this;
  }

  /** Also while it has faded on a touch screen. */
  override isVisible(): boolean {
    return this.visible();
  }

  override getPreferredSize(): PreferredSize {
    const interval = this._isExist ? this._thumbSpace : 0;
    const { width, height } = Edges.size(this._position, 0, interval);
    const limits = { minWidth: 0, minHeight: 0, maxWidth: width, maxHeight: height };

    return { width, height, ...limits, spacings: [{ interval, type: 'step' }] };
  }

  /**
   * Pixels of content for one pixel of the thumb; null without a track or content, and no number where
   * the thumb cannot move. Also settles the thumb's size and bounds.
   */
  getThumbRatio(): number | null {
    const setting = (path: string) =>
      Math.min(NumberUtils.getPositiveNumber(this._properties.get(path), 0), SCROLLBAR.MAX_INSET);
    const track = this._trackSize;

    this._borderWidth = UADetector.isMobile() ? 0 : setting('border.width');
    this._inset = this._borderWidth + setting('spacing');
    if (track <= 0 || this._contentSize <= 0) {
      return null;
    }

    const content = Math.max(this._contentSize, track);
    const smallest = Math.min(2 * this._thumbSpace, track);
    this._thumbSize = Math.max(((track - this._borderWidth) * track) / content, smallest);
    this._maxThumbPosition = Math.max(track - this._thumbSize - 2 * this._inset, 0);
    return (this._offsetRatio = (content - track) / this._maxThumbPosition);
  }

  /** Whether the thumb stands at the end that the move points to. */
  isThumbOverTrack(delta: number): boolean {
    // the bar of one page of paged data is never drawn, which would have settled its bounds
    this.getThumbRatio();
    const [position, last] = [this._thumbPosition, this._maxThumbPosition];
    return (
      (position === 0 && delta < 0) ||
      (Math.trunc(position) === Math.trunc(last) && position + delta > last)
    );
  }

  /** Moves the thumb without telling anybody. */
  setThumbPosition(position: number): this {
    if (this._isExist) {
      this._thumbPosition = Math.min(Number(position), this._maxThumbPosition);
      const along = this._thumbPosition + this._inset;
      const [x, y] = this._isVertical() ? [this._inset, along] : [along, this._inset];
      this._nodes?.thumb.translate(x, y);
    }
    return this;
  }

  /** Shows the bar if there is anything to scroll; on a touch screen only for a while. */
  show(duration = SHOWN_AFTER_SCROLL, force = false): void {
    window.clearTimeout(this._hideTimer);
    this._setShown(force || (!this._isFull() && this.isVisible()));

    if (this._isShown && UADetector.isMobile() && !this._properties.get('forceToShowInMobile')) {
      this._hideTimer = window.setTimeout(() => this._setShown(false), duration);
    }
  }

  /** Without a group it draws anew where it stands. */
  override render(selection = this._parent ?? undefined): void {
    if (!selection) {
      return;
    }
    if (!this._isExist || this._nodes?.group.node.parentNode !== selection.node) {
      this._removeNodes();
    }
    super.render(selection);
    if (!this._isExist) {
      return;
    }

    const { length } = Edges.orientation(this._position);
    this._trackSize = Number(this._trackSize || this._size[length]);
    this._contentSize = Math.max(
      Number(this._contentSize || this._realSize[length]),
      this._trackSize,
    );
    this.getThumbRatio();

    const { track, thumb } = (this._nodes ??= this._appendNodes(selection));
    const border =
      this._properties[UADetector.isMobile() ? 'getDefault' : 'get']<string>('border.color');
    track.attrs({
      ...Edges.size(this._position, this._trackSize, this._thumbSpace),
      fill: this._paint(this._properties.get('track.fill')),
      stroke: this._paint(border),
      'stroke-width': this._borderWidth,
    });
    thumb.attrs({
      ...Edges.size(
        this._position,
        this._thumbSize,
        Math.max(this._thumbSpace - 2 * this._inset, 0),
      ),
    });
    this._fillThumb();
    this.setThumbPosition(this._thumbPosition);
    this.show(SHOWN_AFTER_RENDER);
  }

  override destroy(): void {
    super.destroy();
    this._removeNodes();
  }

  _isVertical(): boolean {
    return PositionUtil.isVertical(this._position);
  }

  /** Whether the content fits the track. */
  _isFull(): boolean {
    return this._contentSize <= this._trackSize;
  }

  /** Moves the thumb and fires "scroll": when it has moved, or when forced and not silent. */
  _scroll(delta: number, force = false, silent = false): void {
    const position = NumberUtils.valueInRange(this._thumbPosition + delta, [
      0,
      this._maxThumbPosition,
    ]);

    if (position !== this._thumbPosition || (force && !silent)) {
      const event: ScrollEvent = {
        offset: position > 0 ? -Math.ceil(position * this._offsetRatio) : 0,
        reachMax: position === this._maxThumbPosition,
      };
      this.setThumbPosition(position);
      this._eventDispatch.fire('scroll', event);
    }
  }

  /** The user has moved the thumb to where it shall stay, also when new data comes before it is released. */
  _keepPlace(): void {
    if (this._options.location !== 'legend') {
      this._runtime.fireInteractionEvent('scrollbarReleased');
    }
  }

  _fillThumb(): void {
    const path = this._pointer.isOverThumb ? 'thumb.hoverFill' : 'thumb.fill';
    this._nodes?.thumb.attr('fill', this._paint(this._properties.get(path)));
  }

  private _appendNodes(selection: Selection) {
    const group = selection.append('g');
    const track = group.append('rect', { class: 'v-m-scrollbarTrack' });
    const thumb = group.append('rect', { class: 'v-m-scrollbarThumb' });

    if (!this._properties.origin.get('interaction.noninteractiveMode')) {
      this._pointer.attach(track, thumb);
    }
    return { group, track, thumb };
  }

  private _removeNodes(): void {
    window.clearTimeout(this._hideTimer);
    this._pointer.endDrag();
    this._nodes?.group.remove();
    this._nodes = null;
  }

  private _setShown(isShown: boolean): void {
    const visibility = isShown ? 'visible' : 'hidden';

    this._isShown = isShown;
    this._nodes?.track.attrs({ visibility });
    this._nodes?.thumb.attrs({ visibility });
  }

  private _paint(color: string | null | undefined): string {
    return this._runtime
      .effectManager()
      .register({ fillColor: NameColorUtils.convertColor(color || 'none') });
  }
}

export default Scrollbar;

import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import pointerInUse from '../../framework/common/util/pointerInUse.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import ScrollBarInput from './ScrollBarInput.ts';

export interface ScrollOption {
  /** "wheelmove", an arrow such as "uparrow", or a text with "drag" in it. */
  moveType: string;
}

/** What the owner is told after every move. */
export interface ScrollRecord {
  /** The offset of the content: 0 or negative. */
  start: number;
  /** That of the thumb. */
  thumbStart: number;
  /** 100 at the end. */
  startPct: number;
  option?: ScrollOption;
}

export interface ScrollBarProperties {
  /** The length of all of the content. */
  contentSize: number;
  /** The length of what is seen of it, which is also that of the bar. */
  size: number;
  vertical: boolean;
  visibility: 'visible' | 'hidden';
  /** The content, which can be scrolled by wheel and arrow keys too. */
  eventWrapper?: readonly NodeSelection[];
  style: {
    thumbSize: number;
    fill: string;
    hoverFill: string;
    opacity: number | string;
    padding: number;
    hasScrollingArea: boolean;
    scrollingArea: { fill: string; opacity: number | string };
    isRoundCorner: boolean;
    useMinScrollbarSize: boolean;
  };
  onScroll(this: ScrollBar, record: ScrollRecord): void;
}

type Changes = Partial<Omit<ScrollBarProperties, 'style'>> & {
  style?: Partial<ScrollBarProperties['style']>;
};

/** The shortest thumb that a pointer still hits. */
const LEAST_THUMB = 20;
/** In lengths of the thumb. */
const STEPS = new Map([
  ['leftarrow', -0.06],
  ['uparrow', -0.06],
  ['rightarrow', 0.06],
  ['downarrow', 0.06],
]);
const WHEEL_STEP = 0.1;

const defaults = (): ScrollBarProperties => ({
  contentSize: 0,
  size: 0,
  vertical: true,
  visibility: 'visible',
  style: {
    thumbSize: 6,
    fill: '#a6a6a6',
    hoverFill: '#a6a6a6',
    opacity: 1,
    padding: 2,
    hasScrollingArea: false,
    scrollingArea: { fill: '#F7F7F7', opacity: 1 },
    isRoundCorner: true,
    useMinScrollbarSize: true,
  },
  onScroll() {},
});

/** A bar beside a content that is larger than its place. The owner moves the content when it is told to. */
export class ScrollBar {
  _props = defaults();
  /** Of the thumb, from the start of the bar. */
  _scrollPosition = 0;
  _maxScrollPosition = 0;
  /** The share of the bar that the thumb takes; not known before it is drawn. */
  _factor: number | undefined;
  /** Makes up for a thumb that is longer than its share. */
  _minFactor = 1;
  _contentStartPos = 0;
  _scrollbarWrapper: NodeSelection | undefined;
  _scrollbarSlotWrapper: NodeSelection | undefined;
  /** The length of which the steps of wheel and keys are shares. */
  _scrollbarSize = 0;
  /** Of a click on the bar. */
  _moveStep = 0;
  private readonly _input = new ScrollBarInput(this);

  setProperties(changes: Changes): this {
    ObjectUtils.extendByRepalceArray(true, this._props, changes);
    return this;
  }

  getProperties(): ScrollBarProperties {
    return this._props;
  }

  /** The content stays where it is, unless it has become too short for that. */
  render(parent: NodeSelection): void {
    const { size, visibility, eventWrapper = [] } = this._props;

    this._measure();
    if (!this._scrollbarWrapper) {
      this._scrollbarSlotWrapper = parent.append('g', { class: 'v-scrollbarSlot' });
      this._scrollbarSlotWrapper.append('rect');
      this._scrollbarWrapper = parent.append('g', { class: 'v-scrollbarThumb' });
      this._scrollbarWrapper.append('rect');
      this._input.attach(this._scrollbarSlotWrapper, this._scrollbarWrapper, eventWrapper);
    }
    this._drawRects();
    this.setVisibility(this._props.contentSize > size ? visibility : 'hidden');

    const before = this._contentStartPos;
    this._place((-before * this._factor!) / this._minFactor);
    if (this._contentStartPos !== before) {
      this._tell();
    }
  }

  /** Moves the thumb by pixels, or by the step of the option, and tells the owner. */
  scrollTo(delta?: number | null, option?: ScrollOption | null): void {
    if (delta !== undefined && delta !== null && Number.isNaN(Number(delta))) {
      return;
    }
    const pixels = Number(delta ?? 0);

    if (option && !option.moveType.includes('drag')) {
      this._move(this._scrollbarSize * stepOf(option.moveType, pixels));
    } else {
      this._move(pixels, option ?? undefined);
    }
  }

  setVisibility(visibility: 'visible' | 'hidden'): void {
    this._scrollbarWrapper?.attr('visibility', visibility);
    this._scrollbarSlotWrapper?.attr('visibility', visibility);
  }

  /** Ends a drag. */
  resetPos(): void {
    this._input.endDrag();
  }

  /** It can be drawn anew. */
  destroy(): void {
    this._input.detach();
    this._scrollbarWrapper?.remove();
    this._scrollbarSlotWrapper?.remove();
    this._scrollbarWrapper = this._scrollbarSlotWrapper = undefined;
    this._factor = undefined;
  }

  /** From a finger a length is one of the content, so that this follows it. */
  _move(delta: number, option?: ScrollOption): void {
    const thumbPixels = pointerInUse.isFinger()
      ? (delta * (this._factor ?? 1)) / this._minFactor
      : delta;

    this._place(this._scrollPosition + thumbPixels);
    this._tell(option);
  }

  private _measure(): void {
    const { size, contentSize, style } = this._props;
    const share = contentSize > size ? size / contentSize : 1;
    const least = style.useMinScrollbarSize ? Math.min(LEAST_THUMB, size) : 0;
    const length = Math.max(size * share, least);

    this._factor = size > 0 ? length / size : 1;
    this._maxScrollPosition = Math.max(size - length, 0);
    this._minFactor =
      this._maxScrollPosition > 0
        ? ((contentSize - size) * this._factor) / this._maxScrollPosition
        : 1;
    this._scrollbarSize = this._moveStep = length;
  }

  private _drawRects(): void {
    const { size, vertical, style } = this._props;
    const { thumbSize, padding, fill, opacity, isRoundCorner, hasScrollingArea } = style;
    const area = hasScrollingArea ? style.scrollingArea : { fill: 'transparent', opacity: 1 };
    const draw = (wrapper: NodeSelection, length: number, thickness: number, look: object) => {
      const [width, height] = vertical ? [thickness, length] : [length, thickness];
      const rect = wrapper.select('rect');
      for (const [name, value] of Object.entries({ width, height, ...look })) {
        rect.attr(name, value);
      }
    };

    draw(this._scrollbarSlotWrapper!, size, thumbSize + 2 * padding, area);
    draw(this._scrollbarWrapper!, this._scrollbarSize, thumbSize, {
      fill,
      opacity,
      rx: isRoundCorner ? thumbSize / 2 : null,
    });
  }

  private _place(position: number): void {
    const { vertical, style } = this._props;

    this._scrollPosition = Math.min(Math.max(position, 0), this._maxScrollPosition);
    this._scrollbarWrapper?.attr(
      'transform',
      vertical
        ? `translate(${style.padding},${this._scrollPosition})`
        : `translate(${this._scrollPosition}, ${style.padding})`,
    );
    this._contentStartPos = this._record().start;
  }

  private _tell(option?: ScrollOption): void {
    this._props.onScroll.call(this, { ...this._record(), ...(option && { option }) });
  }

  private _record(): ScrollRecord {
    const { size, contentSize } = this._props;
    const [position, last] = [this._scrollPosition, this._maxScrollPosition];
    const isAtEnd = last > 0 && position === last;
    const offset = Math.round((position * this._minFactor) / (this._factor ?? 1));

    return {
      start: isAtEnd ? size - contentSize : 0 - offset,
      thumbStart: position,
      startPct: isAtEnd ? 100 : last > 0 ? (100 * position) / last : 0,
    };
  }
}

function stepOf(moveType: string, delta: number): number {
  if (moveType === 'wheelmove') {
    return delta < 0 ? -WHEEL_STEP : WHEEL_STEP;
  }
  return STEPS.get(moveType) ?? 1;
}

export default ScrollBar;

import UADetector from '../../../../framework/common/util/UADetector.ts';
import NodeSelection from '../../../svg/NodeSelection.ts';
import ScrollBar, { type ScrollBarProperties, type ScrollRecord } from '../../../util/ScrollBar.ts';
import ClippathUtil from '../../util/ClippathUtil.ts';
import type { Point } from './types.ts';

export interface ScrollRequest {
  /** All of the area, which is clipped. */
  wrap: NodeSelection;
  /** What moves in it. */
  content: NodeSelection;
  width: number;
  height: number;
  vertical: boolean;
  contentSize: number;
  /** Of the bar in the area. */
  place: Point;
  style?: Partial<ScrollBarProperties['style']>;
}

/** How long a bar stays on a touch screen, in milliseconds. */
const SHOWN_AT_FIRST = 2000;
const SHOWN_AFTER_PAN = 1000;
/** The look of an item under the pointer begins before the area. */
const MARGIN = 5;

/** Moves the items of a legend that are too many for it, by a bar, the wheel, keys or a finger. */
export class LegendScroller {
  private readonly _onEnd: () => void;
  private _bar: ScrollBar | null = null;
  private _request: ScrollRequest | null = null;
  private _panStart: number | undefined;
  private _hideTimer: number | undefined;

  /** Is told whenever the last item has come into sight. */
  constructor(onEnd: () => void) {
    this._onEnd = onEnd;
  }

  /** The thickness of a bar. */
  static get size(): number {
    return UADetector.isMobile() ? 8 : 10;
  }

  update(request: ScrollRequest): void {
    const { wrap, content, width, height, vertical, contentSize, place, style } = request;
    const size = vertical ? height : width;
    const isNew = this._bar === null;

    this._request = request;
    this._clip(request);
    this._bar ??= new ScrollBar().setProperties({
      eventWrapper: [content],
      onScroll: (record) => this._scroll(record),
    });
    const host = wrap
      .selectAll(':scope > .v-legend-scrollbar')
      .join('g', [null], { class: 'v-legend-scrollbar' })
      .attr('transform', `translate(${place.x},${place.y})`);
    this._bar.setProperties({ size, contentSize, vertical, style }).render(host);

    if (isNew) {
      this._listen(content);
      if (UADetector.isMobile()) {
        this._show(SHOWN_AT_FIRST);
      }
    }
  }

  /** Takes the bar away, and the items back to where they begin. */
  clean(): void {
    window.clearTimeout(this._hideTimer);
    this._bar?.destroy();
    if (this._request) {
      const { wrap, content } = this._request;

      wrap.select('.v-legend-scrollbar').remove();
      wrap.attr('clip-path', null);
      ClippathUtil.removeClippath(parentOf(wrap));
      content.attr('transform', null);
      for (const type of ['touchstart', 'touchmove', 'touchend']) {
        content.on(`${type}.legend`, null);
      }
    }
    this._bar = this._request = null;
    this._panStart = undefined;
  }

  panStart(point: Point): void {
    this._panStart = this._along(point);
  }

  panMove(point: Point): void {
    if (this._panStart !== undefined && this._bar) {
      const place = this._along(point);
      this._bar.scrollTo(this._panStart - place);
      this._bar.setVisibility('visible');
      this._panStart = place;
    }
  }

  panEnd(): void {
    this._panStart = undefined;
    if (this._bar) {
      this._show(SHOWN_AFTER_PAN);
    }
  }

  private _scroll({ start, startPct }: ScrollRecord): void {
    const { content, vertical } = this._request!;

    content.attr('transform', vertical ? `translate(0,${start})` : `translate(${start},0)`);
    if (startPct === 100) {
      this._onEnd();
    }
  }

  private _clip({ wrap, width, height, vertical }: ScrollRequest): void {
    const [top, length] = vertical ? [0, height] : [-MARGIN, height + MARGIN];
    const id = ClippathUtil.drawClippath(parentOf(wrap), width + MARGIN, length, -MARGIN, top);
    wrap.attr('clip-path', `url(#${id})`);
  }

  private _listen(content: NodeSelection): void {
    const pointOf = ({ touches: [touch] }: TouchEvent) => ({ x: touch.clientX, y: touch.clientY });

    content
      .on<TouchEvent>('touchstart.legend', (event) => this.panStart(pointOf(event)))
      .on<TouchEvent>('touchmove.legend', (event) => {
        event.preventDefault();
        this.panMove(pointOf(event));
      })
      .on('touchend.legend', () => this.panEnd());
  }

  private _show(duration: number): void {
    window.clearTimeout(this._hideTimer);
    this._bar?.setVisibility('visible');
    this._hideTimer = window.setTimeout(() => this._bar?.setVisibility('hidden'), duration);
  }

  private _along({ x, y }: Point): number {
    return this._request?.vertical ? y : x;
  }
}

function parentOf(wrap: NodeSelection): NodeSelection {
  return NodeSelection.of(wrap.node()!.parentElement as unknown as SVGElement);
}

export default LegendScroller;

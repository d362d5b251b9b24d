import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import metrics from '../../../layout/metrics.ts';
import type { Point } from '../../contracts.ts';
import Scrollbar, { type ScrollEvent } from '../../scrollbar/Scrollbar.ts';
import ClippathUtil from '../../util/ClippathUtil.ts';
import type ColorLegend from '../ColorLegend.ts';
import type { ContentDomain } from '../types.ts';

const { HORIZONTAL_OFFSET, PAGE_SIZE } = metrics.LEGEND;

/** The scroll bar of a colour legend, whose items are drawn page by page as it reaches its end. */
export class LegendScroller {
  readonly thumbSpace = Scrollbar.getThumbSpace('legend');
  /** Only while there is something to scroll. */
  bar: Scrollbar | undefined;
  pageCount = 2;
  private readonly _legend: ColorLegend;
  /** Along the legend: 0 or negative. */
  private _offset = 0;

  constructor(legend: ColorLegend) {
    this._legend = legend;
  }

  offset(): Point {
    return this._legend.isHorizontal() ? { x: this._offset, y: 0 } : { x: 0, y: this._offset };
  }

  /** How many items the loaded pages hold. A page fills the window at least. */
  loadedCount({ items, width, height }: ContentDomain): number {
    const inWindow = items.filter(({ pos }) => pos.x < width && pos.y < height).length;
    return this.pageCount * Math.max(inWindow, PAGE_SIZE);
  }

  /** Adds, renews or removes the bar and the window. The content stays where it was scrolled to. */
  update(content: Selection, domain: ContentDomain): void {
    const legend = this._legend;
    const { width, height } = domain;
    const isHorizontal = legend.isHorizontal();
    const track = isHorizontal ? width : height;
    const length = legend._getContentSize(domain);

    if (length <= track) {
      this.destroy();
      content.attr('clip-path', null).child('v-m-scrollbar')?.remove();
      content.child(Constants.CSS.CLASS.CLIPPATH)?.remove();
      return;
    }
    const bar = (this.bar ??= this._createBar());
    const left = -HORIZONTAL_OFFSET;
    const id = ClippathUtil.drawClippath(content, width - left, height, left, 0);
    const holder = content.attr('clip-path', `url(#${id})`).ensure('g', 'v-m-scrollbar');

    if (isHorizontal) {
      holder.translate(0, domain.eachRowHeight);
    } else {
      holder.translate(width - this.thumbSpace, 0);
    }
    bar
      .setPosition(isHorizontal ? 'bottom' : 'right')
      .setTrackSize(track)
      .setContentSize(length);
    bar.render(holder);
    this._offset = Math.max(this._offset, track - length);
    bar.setThumbPosition(-this._offset / (bar.getThumbRatio() || 1));
  }

  /** By pixels of the content. */
  scroll(delta: number): void {
    this.bar?._scroll(delta / (this.bar.getThumbRatio() || 1));
  }

  destroy(): void {
    this.bar?.destroy();
    this.bar = undefined;
    this._offset = 0;
  }

  private _createBar(): Scrollbar {
    const legend = this._legend;
    const bar = new Scrollbar(legend._runtime, {
      name: 'scrollbar',
      properties: legend._properties,
      location: 'legend',
    });

    bar.getDispatch().on('scroll', ({ offset, reachMax }: ScrollEvent) => {
      this._offset = offset;
      if (reachMax) {
        legend.loadMore();
      }
      legend._body.translate();
    });
    return bar;
  }
}

export default LegendScroller;

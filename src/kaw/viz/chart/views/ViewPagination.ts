import type Selection from '../../framework/common/svg/Selection.ts';
import Constants from '../../framework/common/util/Constants.ts';
import type CategoryAxis from '../components/axis/CategoryAxis.ts';
import type BaseComponent from '../components/BaseComponent.ts';
import UIContainer from '../components/container/UIContainer.ts';
import XYContainer from '../components/container/XYContainer.ts';
import type { Pagination, Point, RenderOptions, Size } from '../components/contracts.ts';
import PaginationScrollbar from '../components/scrollbar/PaginationScrollbar.ts';
import type Scrollbar from '../components/scrollbar/Scrollbar.ts';
import type ChartView from './ChartView.ts';

const { RESET, UPDATE } = Constants.PAGINATION_MODE;

/**
 * What a view keeps while its data comes page by page: the sizes of the axes, so that the plot does not
 * jump, and a scroll bar over all pages, which outlives the plot container of each page.
 */
export class ViewPagination {
  private readonly _view: ChartView;
  private _scrollbar: PaginationScrollbar | null = null;
  private _group: Selection | null = null;
  private _plotAreaLayout: Record<string, Size> | null = null;

  constructor(view: ChartView) {
    this._view = view;
  }

  /** Called before a plot container goes. Only a further page of the same paging keeps its sizes. */
  savePlotAreaLayout(container: BaseComponent): void {
    if (this._view.paginationOptions()?.mode !== UPDATE) {
      this._plotAreaLayout = null;
    } else if (container instanceof UIContainer && container._layoutResult) {
      this._plotAreaLayout ??= Object.fromEntries(
        [...container._children].map(([name, { module }]) => [name, module.getSize()]),
      );
    }
  }

  layoutOptions({
    dataChanged,
    isSizeChanged,
    propertiesChanged,
  }: RenderOptions = {}): RenderOptions {
    const pagination = this._view.paginationOptions();
    if (!pagination) {
      return {};
    }
    if (!(dataChanged && pagination.mode === UPDATE) && (isSizeChanged || propertiesChanged)) {
      this._plotAreaLayout = null;
    }
    return {
      pagination,
      plotAreaLayout: this._plotAreaLayout,
      _paginationScrollbar: this._scrollbar,
    };
  }

  /** Draws the scroll bar in the place of the plot's own, where that has one. */
  render(root: Selection, { pagination, isSizeChanged, dataChanged }: RenderOptions): void {
    const container = this._view._plotArea;
    const axis = container?.getChild('categoryAxis')?.module as CategoryAxis | undefined;

    if (!pagination || !axis || !(container instanceof XYContainer)) {
      this.destroy();
      return;
    }
    const replaced = axis._isVertical() ? container.getVScrollbar() : container.getHScrollbar();
    if (!replaced?.isExist() || !replaced.isVisible()) {
      return;
    }

    const bar = (this._scrollbar ??= new PaginationScrollbar(this._view.runtime()));
    const { x, y } = placeOf(container, axis, replaced);

    container._paginationScrollbar = bar;
    resize(bar.setPosition(axis._position ?? 'bottom'), replaced.getTrackSize(), pagination);
    this._group ??= root.append('g', { class: 'v-m-paginationScrollbar' });
    bar.render(this._group.attr('transform', `translate(${x},${y})`));

    if (dataChanged && !isSizeChanged && pagination.mode === RESET) {
      bar._thumbRatio = 0;
    }
    bar.setThumbPosition(bar._thumbRatio * bar._maxThumbPosition);
  }

  destroy(): void {
    this._scrollbar?.destroy();
    this._group?.remove();
    this._scrollbar = this._group = null;
  }
}

/** Where a scroll bar of the container, or of its category axis, lies in the chart. */
function placeOf(container: XYContainer, axis: CategoryAxis, bar: Scrollbar): Point {
  const boxes =
    bar === axis._scrollbar
      ? [container._layoutResult?.[axis.alias], axis._layoutResult?.[bar.alias]]
      : [container._layoutResult?.[bar.alias]];

  return boxes.reduce<Point>(
    (sum, box) => ({ x: sum.x + (box?.x ?? 0), y: sum.y + (box?.y ?? 0) }),
    container._origin,
  );
}

/** Without a ratio the former proportion holds. */
function resize(bar: Scrollbar, track: number, { ratio }: Pagination): void {
  const share = ratio || bar.getTrackSize() / bar.getContentSize() || 1;
  bar.setContentSize(track / share).setTrackSize(track);
}

export default ViewPagination;

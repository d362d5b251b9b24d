/**
 * Shows the items of a content page by page. An inactive paginator leaves it at the first page and
 * opens a copy of the card for more; in that copy it is active, and appends a page whenever the user
 * reaches the end. With a total count the pages come from the server: the request binds
 * "{paginator>/skip}", and so is sent again.
 */

import type { Dialog } from '../../../m/Dialog.ts';
import { declareClass } from '../../base/declareClass.ts';
import { EventProvider } from '../../base/EventProvider.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { JSONModel } from '../../model/json/JSONModel.ts';
import type { BaseContent } from '../cards/BaseContent.ts';
import type { PaginatorSection, StaticConfiguration } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import BindingHelper from './BindingHelper.ts';
import BindingResolver from './BindingResolver.ts';
import openCardShowMore from './openCardShowMore.ts';
import { PageFiller } from './PageFiller.ts';
import Utils from './Utils.ts';

export interface PaginatorSettings {
  card: Card;
  configuration: PaginatorSection;
  paginatorModel: JSONModel;
  active: boolean;
}

/** Pixels before the end at which the next page is asked for. */
const LOOK_AHEAD = 300;

/** Fires "_ready" when its content is ready, and again after each change of the items. */
export class CardPaginator extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.integration.util.CardPaginator');
  }

  private readonly card: Card;
  private readonly section: PaginatorSection;
  private readonly model: JSONModel;
  private readonly isActive: boolean;
  private content: BaseContent | undefined;
  private filler: PageFiller | undefined;
  /** While a page is on its way: the entries that it will follow. */
  private earlierEntries: unknown[] | undefined;
  /** From when a page is asked for until the content shows it. */
  private isLoading = false;
  /** The page that the model names has failed to come. */
  private isPageMissing = false;

  constructor({ card, configuration, paginatorModel, active }: PaginatorSettings) {
    super();
    this.card = card;
    this.section = BindingHelper.createBindingInfos(configuration, card.getBindingNamespaces());
    this.model = paginatorModel;
    this.isActive = active;
  }

  static create(settings: PaginatorSettings): CardPaginator {
    return new CardPaginator(settings);
  }

  /** Without a content there is nothing to wait for. */
  attach(content: BaseContent | undefined): void {
    this.content = content;
    content?.attachEvent('_dataApplied', this.onDataApplied, this);
    content?.attachReady(this.fireReady, this);
    this.filler?.destroy();
    this.filler =
      content && this.isActive ? new PageFiller(content, () => this.onScroll()) : undefined;
    if (!content || content.isReady()) {
      this.fireReady();
    }
  }

  getActive(): boolean {
    return this.isActive;
  }

  getPageSize(): number | null {
    return this.resolveCount(this.section.pageSize);
  }

  /** What the server has, else what the data holds. */
  getTotalCount(): number {
    return this.resolveCount(this.section.totalCount) ?? this.content?._items.getDataLength() ?? 0;
  }

  /**
   * Only a list goes on: a further page would take the place of any other content. Nor does anything follow a page that
   * was empty: a server may count entries that it doesn't show to everybody.
   */
  hasMore(): boolean {
    const items = this.content?._items;
    const shown = items?.getShownLength() ?? 0;
    const isPageOpen = this.isLoading || this.isPageMissing;
    const hasNext = isPageOpen || shown > this.model.getProperty('/skip');
    return !!items?.isList && hasNext && shown < this.getTotalCount();
  }

  isLoadingMore(): boolean {
    return this.isLoading;
  }

  /** Appends the next page, from the data or else from the server. */
  loadMore(): void {
    const pageSize = this.getPageSize();
    const { card, content } = this;
    if (!content || !pageSize || !this.isActive || this.isAwaitingData() || !this.hasMore()) {
      return;
    }
    const items = content._items;
    const shown = items.getShownLength();
    const isAtHand = shown < items.getDataLength();

    if (!isAtHand) {
      this.earlierEntries = this.readEntries();
      this.setLoading(true);
    }
    if (this.isPageMissing) {
      // the model names it already, so no binding would ask
      this.isPageMissing = false;
      (content._data.hasProvider() ? content._data : card._data).refresh();
      return;
    }
    this.model.setData({
      skip: isAtHand ? this.model.getProperty('/skip') : shown,
      pageIndex: this.model.getProperty('/pageIndex') + 1,
    });
    items.setLimit(shown + pageSize);
    if (isAtHand) {
      this.fireReady();
      card._reportChange();
    }
  }

  /**
   * Runs a change that brings data. The next page replaces the entries before it, so they are put back. The list
   * sees only the outcome: it would lose its rows, and with them the place to which the user has scrolled.
   */
  takePage(change: () => void): void {
    // a page that has failed can be asked for by others than `loadMore`, too
    const earlierEntries = this.isPageMissing ? this.readEntries() : this.earlierEntries;
    const binding = this.content?._items.getBinding();
    if (!earlierEntries || !binding) {
      change();
      return;
    }
    binding.suspend();
    try {
      change();
    } finally {
      const page = this.readEntries();
      if (page !== earlierEntries) {
        const entries = [...earlierEntries, ...page];
        this.earlierEntries = undefined;
        this.isPageMissing = false;
        binding.getModel()?.setProperty(binding.getPath() ?? '', entries, binding.getContext());
      }
      binding.resume();
    }
  }

  /** Waits no longer for a page, and answers whether it did. The next `loadMore` asks for it again. */
  giveUpPage(): boolean {
    const wasAwaited = !!this.earlierEntries;
    this.isPageMissing ||= wasAwaited;
    this.endLoading();
    return wasAwaited;
  }

  /** Whether the user is further down than where a `reset` leads. */
  isScrolled(): boolean {
    return !!this.filler?.getView()?.scrollTop;
  }

  /** Back to the first page. */
  reset(): void {
    const pageSize = this.getPageSize();
    this.endLoading();
    this.isPageMissing = false;
    this.filler?.forget();
    this.model.setData({ skip: 0, pageIndex: 0 });
    if (this.isActive && pageSize) {
      this.content?._items.setLimit(pageSize);
    }
  }

  openDialog(): Dialog {
    return openCardShowMore(this.card);
  }

  getStaticConfiguration(): StaticConfiguration {
    const totalCount = this.getTotalCount();
    const pageSize = this.getPageSize() ?? totalCount;
    return {
      pageSize,
      totalCount,
      pageIndex: this.model.getProperty('/pageIndex'),
      pageCount: totalCount && Math.ceil(totalCount / pageSize),
    };
  }

  /** Below the items: a sign that more are on their way. */
  render(rm: RendererInterface): void {
    if (this.isLoadingMore()) {
      rm.openStart('div').class('kawUiIntPaginatorLoading').class('kawFCardLoadingShimmer');
      rm.attr('role', 'progressbar').openEnd().close('div');
    }
  }

  override destroy(): void {
    this.endLoading();
    this.content?.detachEvent('_dataApplied', this.onDataApplied, this);
    this.content?.detachReady(this.fireReady, this);
    this.filler?.destroy();
    this.content = this.filler = undefined;
    super.destroy();
  }

  /** Answers whether the rows in view are those that are to be shown, and so count. */
  private onScroll(): boolean {
    if (this.isAwaitingData()) {
      return false;
    }
    const { scrollHeight = 0, scrollTop = 0, clientHeight = 0 } = this.filler?.getView() ?? {};
    if (scrollHeight > 0 && scrollHeight - scrollTop - clientHeight < LOOK_AHEAD) {
      this.loadMore();
    }
    return true;
  }

  /**
   * For a page, or for the first one of other data, even if that has failed to come: none can follow what is
   * still there.
   */
  private isAwaitingData(): boolean {
    const provider = this.content?._data.getProvider() ?? this.card._data.getProvider();
    const isFirstMissing = !this.isPageMissing && !!provider?.isOutdated();
    return this.isLoadingMore() || !!provider?._update || isFirstMissing;
  }

  /** The event can be of an earlier change as well. */
  private onDataApplied(): void {
    if (!this.earlierEntries) {
      this.endLoading();
    }
    this.fireReady();
  }

  private readEntries(): unknown[] {
    const binding = this.content?._items.getBinding();
    const entries = binding?.getModel()?.getProperty(binding.getPath(), binding.getContext());
    return Array.isArray(entries) ? entries : [];
  }

  private endLoading(): void {
    this.earlierEntries = undefined;
    if (this.isLoading) {
      this.setLoading(false);
    }
  }

  private setLoading(isLoading: boolean): void {
    const provider = this.content?.getAggregation('_loadingProvider');
    this.isLoading = isLoading;
    provider?.setAwaitPagination(isLoading);
    provider?.setLoading(isLoading);
  }

  private resolveCount(value: unknown): number | null {
    return Utils.toCount(BindingResolver.resolveValue(value, this.content ?? this.card));
  }

  private fireReady(): void {
    this.fireEvent('_ready');
  }
}

export default CardPaginator;

/** The base of the contents that show one item for each entry of their data: lists, tables and timelines. */
import type { GroupHeaderListItem } from '../../../m/GroupHeaderListItem.ts';
import type { ListBase } from '../../../m/ListBase.ts';
import type { ListItemBase } from '../../../m/ListItemBase.ts';
import type { AggregationBindingInfo } from '../../base/bindingRecords.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import Geometry from '../../dom/Geometry.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { StaticConfiguration } from '../manifest.ts';
import BindingHelper from '../util/BindingHelper.ts';
import BindingResolver from '../util/BindingResolver.ts';
import type { CardPaginator } from '../util/CardPaginator.ts';
import cardText from '../util/cardText.ts';
import { SimpleControl } from '../util/SimpleControl.ts';
import SorterHelper from '../util/SorterHelper.ts';
import { BaseContent } from './BaseContent.ts';
import BaseListContentRenderer from './BaseListContentRenderer.ts';
import findHiddenPaths from './list/findHiddenPaths.ts';
import type { IconSection, ListLikeSection, RowSection } from './list/sections.ts';

export interface ItemGroup {
  header?: GroupHeaderListItem;
  items: ListItemBase[];
}

/** Pixels from the content's end within which an item shares its corners. */
const CORNER_DISTANCE = 10;

export class BaseListContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.BaseListContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: BaseListContentRenderer,
    });
  }

  declare _configuration: ListLikeSection;
  declare _paginator: CardPaginator | undefined;
  /** Follows a number of items that a filter or the card's data chooses. */
  declare _maxItems: SimpleControl | undefined;
  /** The last question to a navigation service; answers to earlier ones are stale. */
  declare _hiddenCheck: object | undefined;
  /** Its answer, by path: the list may make its items anew at any time. */
  declare _hiddenPaths: Set<string | undefined> | undefined;

  constructor(...args: Arguments<BaseListContent>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    this._maxItems?.destroy();
    this._paginator = undefined;
    this._hiddenCheck = undefined;
  }

  override setPaginator(paginator: CardPaginator | undefined): this {
    this._paginator = paginator;
    return this;
  }

  getPaginator(): CardPaginator | undefined {
    return this._paginator;
  }

  /** The list or table; a content with another inner control has none. */
  getInnerList(): ListBase | undefined {
    return undefined;
  }

  /** Without group headers. */
  getItemsLength(): number {
    return (
      this.getInnerList()
        ?.getItems()
        .filter((item) => !item.isGroupHeader()).length ?? 0
    );
  }

  /** The first action that is attached must not make the content ready while its items are still to come. */
  override applyConfiguration(): void {
    this.awaitEvent('_itemsBuilt');
    this._buildItems();
    super.applyConfiguration();
    this.fireEvent('_itemsBuilt');
  }

  /** Hook: fills the inner control, or binds it. */
  _buildItems(): void {}

  /** Who goes through the items by keys stays at theirs while they are read anew. */
  override isLoading(): boolean {
    return super.isLoading() && !(this.getItemsLength() > 0 && this._holdsFocus());
  }

  override isCut(): boolean {
    return this._items.isCut();
  }

  override onDataChanged(): void {
    if (this.getItemsLength() > 0) {
      this.hideNoDataMessage();
    } else {
      this.showNoDataMessage({
        illustrationType: 'kawIllus-NoEntries',
        title: cardText('CARD_NO_ITEMS_ERROR_LISTS'),
      });
    }
  }

  override _needsDocument(): boolean {
    return false;
  }

  override _supportsOverflow(): boolean {
    return true;
  }

  /** The number of items to keep room for, where the card knows one. */
  _getMinItems(): number | null {
    return this.getCardInstance().getContentMinItems(this.getConfiguration());
  }

  /** An item whose action is enabled can be pressed. */
  _attachItemActions(item: ListItemBase, { actions }: RowSection): void {
    this.getActions()?.attach({
      area: 'ContentItem',
      actions,
      control: this,
      actionControl: item,
      enabledPropertyName: 'type',
      enabledPropertyValue: 'Active',
      disabledPropertyValue: 'Inactive',
    });
  }

  _bindItems(list: ListBase, template: ListItemBase): void {
    const { group } = this.getParsedConfiguration();
    const order = BindingResolver.resolveValue(group?.order, this.getCardInstance());
    list.attachUpdateFinished(this._hideItems, this);
    this._bindFirstItems('items', list, {
      template,
      templateShareable: true,
      sorter: group && SorterHelper.getGroupSorter({ ...group, order }, this),
    });
  }

  /** Binds as many items as the card shows. */
  _bindFirstItems(name: string, control: ManagedObject, info: AggregationBindingInfo): void {
    const card = this.getCardInstance();
    const count = () => card.getContentPageSize(this.getConfiguration()) ?? undefined;
    this._bindAggregationToControl(name, control, { ...info, length: count() });

    const { maxItems } = this.getParsedConfiguration();
    if (BindingHelper.isBindingInfo(maxItems) && !card.getPaginator()?.getActive()) {
      this._maxItems = new SimpleControl();
      this._maxItems.follow(maxItems, card, '/');
      this._maxItems.onResolved = () => this._items.setLimit(count());
    }
  }

  /** The card is not answered for the first time before it is known which items it shows. */
  async _checkHiddenNavigationItems(template: RowSection | undefined): Promise<void> {
    const action = template?.actions?.[0];
    if (action?.type !== 'Navigation' || !action.service) {
      return;
    }
    const check = {};
    this._hiddenCheck = check;
    if (!this.isReady()) {
      this.awaitEvent('_hiddenItemsKnown');
    }
    const paths = await findHiddenPaths(this, action);
    if (this._hiddenCheck === check) {
      this._hiddenPaths = paths;
      this._hideItems();
      this.fireEvent('_hiddenItemsKnown');
      this.getCardInstance()._reportChange();
    }
  }

  _isShown(item: ListItemBase): boolean {
    return !this._hiddenPaths?.has(this._getPathOf(item));
  }

  /** A header goes with the last of its items. */
  _hideItems(): void {
    for (const { header, items } of this._hiddenPaths ? this._getGroups() : []) {
      for (const item of items) {
        item.setVisible(this._isShown(item));
      }
      header?.setVisible(items.some((item) => item.getVisible()));
    }
  }

  /** Items without a header before them are one group. */
  _getGroups(): ItemGroup[] {
    const groups: ItemGroup[] = [{ items: [] }];
    for (const item of this.getInnerList()?.getItems() ?? []) {
      if (item.isGroupHeader()) {
        groups.push({ header: item, items: [] });
      } else {
        groups.at(-1)?.items.push(item);
      }
    }
    return groups.length > 1 ? groups.slice(1) : groups;
  }

  /** The shown items under their titles, each as `describe` gives it for the path of its entry. */
  _describeGroups(
    key: 'items' | 'rows',
    describe: (path: string | undefined) => object,
  ): StaticConfiguration[] {
    return this._getGroups()
      .map(({ header, items }) => ({ header, items: items.filter((item) => this._isShown(item)) }))
      .filter(({ header, items }) => !header || items.length > 0)
      .map(({ header, items }) => ({
        ...(header && { title: header.getTitle() }),
        [key]: items.map((item) => describe(this._getPathOf(item))),
      }));
  }

  _getPathOf(item: ListItemBase): string | undefined {
    const model = this.getInnerList()?.getBindingInfo('items')?.model;
    const path = item.getBindingContextPath();
    return model && path ? `${model}>${path}` : path;
  }

  /** A part of the section with its values for the entry at the path; by default, for the content's data. */
  _resolve<Part>(part: Part, path = this.getBindingContext()?.getPath()): Part {
    return BindingResolver.resolveValue(part, this, path, true);
  }

  /** Gives a resolved part the address from which its icon is loaded. */
  _withIconUrl<Part extends { icon?: IconSection }>(part: Part): Part {
    if (typeof part.icon?.src === 'string') {
      part.icon.src = this.getIconFormatter()?.formatSrc(part.icon.src) ?? part.icon.src;
    }
    return part;
  }

  /** The outline of the focus follows the corners of the card. */
  _roundCorners({ srcControl, target }: ControlEvent, styleClass: string): void {
    const element = this.getDomRef();
    const item = this.getInnerList()
      ?.getItems()
      .find((each) => each === srcControl);
    if (element && item && !item.isGroupHeader()) {
      const [outer, inner] = [Geometry.boxOf(element), Geometry.boxOf(target)];
      if (inner.height > 0) {
        const distance = Math.abs(outer.y + outer.height - inner.y - inner.height);
        item.toggleStyleClass(styleClass, distance < CORNER_DISTANCE);
      }
    }
  }
}

export default BaseListContent;

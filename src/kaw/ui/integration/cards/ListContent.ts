/*
 * Fills a list from the manifest, either by binding it to data with one template item or by adding
 * the listed items one by one. `_buildItems` chooses between the two ways. Charts are possible
 * only after `loadDependencies` has finished, whose result `_createChartAndAddLegend` checks. The
 * same configuration is also described as plain data in `getStaticConfiguration`.
 */
import isSafeUrl from '../../../base/security/isSafeUrl.ts';
import { ListPlaceholder } from '../../../f/cards/loading/ListPlaceholder.ts';
import { List } from '../../../m/List.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments, Settings } from '../../base/declared.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import openWindow from '../../util/openWindow.ts';
import resolveItems from '../controls/actionsStrip/resolveItems.ts';
import { ListContentItem } from '../controls/ListContentItem.ts';
import type { Microchart } from '../controls/Microchart.ts';
import type { ChartSection } from '../controls/microchart/sections.ts';
import type { StaticConfiguration } from '../manifest.ts';
import { BaseListContent } from './BaseListContent.ts';
import ListContentRenderer from './ListContentRenderer.ts';
import itemParts from './list/itemParts.ts';
import itemSettings from './list/itemSettings.ts';
import type { MicrochartsResizeHelper } from './list/MicrochartsResizeHelper.ts';
import type { ItemSection, ListSection, StaticItemSection } from './list/sections.ts';

/** The content of list cards: an item for each entry of the data, or the items that the manifest lists. */
export class ListContent extends BaseListContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.ListContent', {
      metadata: {
        library: 'kaw.ui.integration',
        aggregations: {
          _legend: {
            type: 'kaw.ui.integration.controls.MicrochartLegend',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: ListContentRenderer,
    });
  }

  declare _configuration: ListSection;
  /**
   * Made by the first call of `getInnerList`, so other methods should ask there and not read the
   * field.
   */
  declare _list: List | undefined;
  /**
   * The pattern for the bound items. It is not put into an aggregation here, so `exit` destroys
   * it.
   */
  declare _template: ListContentItem | undefined;
  /**
   * Stays undefined for a skeleton or a section without a chart; no chart is made then.
   */
  declare _hasMicrocharts: boolean | undefined;
  declare _resizer: MicrochartsResizeHelper | undefined;

  constructor(...args: Arguments<ListContent>) {
    super(...args);
  }

  /**
   * The inner list sits in the `_content` aggregation and needs no mention here, unlike the
   * template and the resizer.
   */
  override exit(): void {
    super.exit();
    this._template?.destroy();
    this._resizer?.destroy();
  }

  override async loadDependencies(): Promise<void> {
    if (this.getConfiguration().item?.chart && !this.isSkeleton()) {
      this._hasMicrocharts = await itemParts.loadMicrocharts();
    }
  }

  override getInnerList(): List | undefined {
    // During destruction no new list is made, as nothing would clean it up any more. Callers
    // therefore have to expect undefined.
    if (!this._list && !this._bIsBeingDestroyed) {
      this._list = new List(this.getId('list'), {
        growing: false,
        showNoData: false,
        ariaLabelledBy: this.getHeaderTitleId(),
      });
      this.setAggregation('_content', this._list);
    }
    return this._list;
  }

  override createLoadingPlaceholder(section: ListSection): ListPlaceholder {
    return new ListPlaceholder({
      minItems: this._getMinItems() ?? 2,
      itemHeight: `${ListContentRenderer.getItemMinHeight(section, this)}rem`,
      ...ListContentItem.getPlaceholderInfo(section.item, this),
    });
  }

  override getStaticConfiguration(): StaticConfiguration {
    // `items` falls back to an empty array, so a section with neither `item` nor `items` gives one
    // group without items.
    const { item, items = [] } = this.getParsedConfiguration();
    return {
      groups: item
        ? this._describeGroups('items', (path) => this._describeItem(item, path))
        : [{ items: this._resolve(items.map(withLinkAction)) }],
    };
  }

  override onDataChanged(): void {
    super.onDataChanged();
    this._checkHiddenNavigationItems(this.getParsedConfiguration().item);
    for (const item of this.getInnerList()?.getItems() ?? []) {
      // The list may hold other kinds of items, which have no actions strip.
      if (item instanceof ListContentItem) {
        item.getActionsStrip()?.onDataChanged();
      }
    }
  }

  override onfocusin(event: ControlEvent): void {
    this._roundCorners(event, 'kawUiIntLCIRoundedCorners');
  }

  override _buildItems(): void {
    // If the section has both, `item` wins and the listed items are ignored.
    const { item, items } = this.getParsedConfiguration();
    const list = this.getInnerList();
    if (list && item) {
      this._setItem(list, item);
    } else if (list && items) {
      this._setStaticItems(list, items);
    }
  }

  /** A strip that is made from a template is given as the items that it has for this entry. */
  _describeItem({ actionsStrip, ...item }: ItemSection, path: string | undefined): object {
    return {
      ...this._withIconUrl(this._resolve(item, path)),
      ...(actionsStrip && { actionsStrip: resolveItems(actionsStrip, this, path) }),
    };
  }

  _setItem(list: List, item: ItemSection): void {
    const settings: Settings<ListContentItem> = itemSettings(item, this);
    // A skeleton gets neither chart nor strip, in line with `loadDependencies`, which loads no
    // charts for it.
    if (!this.isSkeleton()) {
      settings.microchart = item.chart && this._createChartAndAddLegend(list, item.chart);
      settings.actionsStrip =
        item.actionsStrip &&
        itemParts.getActionsStrip().create(item.actionsStrip, this.getCardInstance(), false);
      list.setShowSeparators(item.actionsStrip ? 'All' : 'None');
    }
    // Binding comes last, so that the template already has its chart, strip and actions when the
    // list receives it.
    this._template = new ListContentItem(settings);
    this._attachItemActions(this._template, item);
    this._bindItems(list, this._template);
  }

  _setStaticItems(list: List, items: StaticItemSection[]): void {
    for (const section of items) {
      const { title, description, icon, info, infoState, highlight, highlightText } = section;
      const { action, target } = section;
      const item = new ListContentItem({
        title,
        description,
        icon,
        info,
        infoState,
        highlight,
        highlightText,
      });
      item.setHasInfo(!!info).setType(action ? 'Navigation' : 'Inactive');
      // Without a URL no press listener is attached.
      if (action?.url) {
        item.attachPress(() => {
          // Resolved at the time of the press, so bound values are the ones of that moment.
          // Without a target the window name is "_blank".
          const [url, windowName] = this._resolve([action.url, target || '_blank']).map(String);
          // A URL that does not pass this check makes the press do nothing.
          if (isSafeUrl(url)) {
            openWindow(url, windowName);
          }
        });
      }
      list.addItem(item);
    }
  }

  /**
   * Returns nothing if the charts were not loaded, and the items then simply have none.
   */
  _createChartAndAddLegend(list: List, section: ChartSection): Microchart | undefined {
    if (!this._hasMicrocharts) {
      return undefined;
    }
    const chart = itemParts.getMicrochart().create(section);

    // The items may be built again, so the former legend goes first. A chart of another type than
    // "StackedBar" ends up without a legend.
    this.destroyAggregation('_legend');
    if (section.type === 'StackedBar') {
      const legend = new (itemParts.getLegend())({
        chart: chart.getChart(),
        visible: section.visible,
      });
      legend.initItemsTitles(section.bars, this.getBindingContext()?.getPath());
      // The listener and the awaited event have to be in place before the colors are loaded below,
      // or the content could miss `_legendReady` and go on waiting.
      legend.attachColorsLoad(() => this.fireEvent('_legendReady'));
      this.awaitEvent('_legendReady');
      this.setAggregation('_legend', legend);
      // a legend that is hidden, or has no data to explain, is not rendered
      legend._loadLegendColors();
    }
    this._resizer = new (itemParts.getResizer())(list);
    return chart;
  }
}

export default ListContent;

/** The app presses what has `actions`, so the link of a listed item is given as one. */
function withLinkAction(item: StaticItemSection): object {
  // An item with the URL "/a" and the target "_self" gains one Navigation action with these two as
  // parameters. It is a new object, so the configuration stays unchanged; an item without a URL is
  // returned as it is.
  const { action, target } = item;
  return action?.url
    ? { ...item, actions: [{ type: 'Navigation', parameters: { url: action.url, target } }] }
    : item;
}

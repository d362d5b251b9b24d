/*
 * Offers the choice of legend colours where the chart has colours to choose. The item decides
 * about zone and visibility; its click handler comes from ContextMenu, which sends the request on
 * to the host as an event.
 */
import FeedUtils from '../../common/feeds/FeedUtils.ts';
import className from '../../common/utils/className.ts';
import menuItemTable from '../menuItemTable.ts';
import MenuItem, { type ModelProvider, type ProxyProvider } from './MenuItem.ts';

type Type = string | null | undefined;

const ZONES: readonly unknown[] = ['legend', 'sizeLegend'];
/** Without values on these feeds the chart has one colour. */
const COLOR_FEEDS = new Map<Type, string>([
  ['viz/tagcloud', 'tagFamily'],
  ['viz/treemap', 'rectangleColor'],
]);

/** Has the host let the user choose the colours of the legend. */
export class MBCLegendMenuItem extends MenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.MBCLegendMenuItem');
  }

  private readonly _model: ModelProvider;
  private readonly _proxy: ProxyProvider;

  constructor(model: ModelProvider, proxy: ProxyProvider) {
    super('mbclegend', menuItemTable.textOf('MBCLEGEND'));
    this._model = model;
    this._proxy = proxy;
  }

  /**
   * Taken on both legends, and where no zone is named.
   */
  override supportPropertyZone(type: Type, zone: Type): boolean {
    return ZONES.includes(zone) || super.supportPropertyZone(type, zone);
  }

  override isVisible(type: Type): boolean {
    // Types outside the map need no particular feed. For "viz/treemap", the entry is hidden while
    // rectangleColor is absent or has no values, and a fake chart hides it for every type.
    const feedId = COLOR_FEEDS.get(type);
    const feeds = this._model().feedingItems();
    return (
      !this._proxy().isFakeChart() && (!feedId || !!FeedUtils.getFeed(feeds, feedId)?.hasValues())
    );
  }
}
export default MBCLegendMenuItem;

/*
 * Switches the measure names on and off through the model, and shows the present setting as a
 * check mark. The entry is offered when the chart type has a place for the names and at least one
 * measure is fed.
 */
import type FeedItem from '../../common/feeds/FeedItem.ts';
import FeedItemType from '../../common/feeds/FeedItemType.ts';
import FeedUtils from '../../common/feeds/FeedUtils.ts';
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import menuItemTable from '../menuItemTable.ts';
import MenuItem, { type ModelProvider } from './MenuItem.ts';

type Type = string | null | undefined;

/** Shows the names of the measures as a dimension that can be fed. */
export class MNDMenuItem extends MenuItem {
  static {
    className(this, 'kaw.viz.controls.contextmenu.models.MNDMenuItem');
  }

  protected override _isCheckable = true;
  private readonly _model: ModelProvider;

  constructor(model: ModelProvider) {
    super('mnd', menuItemTable.textOf('MND'));
    this._model = model;
    this.tooltip(menuItemTable.getText(menuItemTable.MND.tooltip!));
    // Without an argument isMNDVisible reads the setting, and with one it writes it. The model is
    // fetched at the click.
    this.clickHandler(() => void model().isMNDVisible(!model().isMNDVisible()));
  }

  isChecked(_type?: Type): boolean {
    return this._model().isMNDVisible();
  }

  override isVisible(type: Type): boolean {
    const { isMultipleChart, supportMultiChart, toMultiChartType } = ChartTypeUtil;
    // A single chart also qualifies when its multiple variant accepts the names, even if its own
    // feeds don't.
    const takesNames =
      acceptsMND(type) ||
      (!isMultipleChart(type) && supportMultiChart(type) && acceptsMND(toMultiChartType(type)));
    const isFed = (feed: FeedItem) => feed.type() === FeedItemType.MEASURE && feed.hasValues();
    return takesNames && this._model().feedingItems().some(isFed);
  }
}
export default MNDMenuItem;

function acceptsMND(type: Type): boolean {
  // One accepting feed in the manifest of the type is enough.
  return Object.values(FeedUtils.getManifestFeedsMap(type)).some((feed) =>
    FeedUtils.canAcceptMND(feed.acceptMND),
  );
}

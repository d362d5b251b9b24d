import FeedEvent from '../common/events/FeedEvent.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import type { Chart } from './Chart.ts';
import type ChartContent from './ChartContent.ts';
import type ChartViews from './ChartViews.ts';
import type DefinitionEvents from './DefinitionEvents.ts';
import ChartEvent from './views/ChartEvent.ts';
import type { View } from './views/View.ts';

/**
 * Has a chart follow its definition, whoever changes that: the chart's own operations, or the controls
 * around it.
 */
export class DefinitionFollower {
  private readonly _chart: Chart;
  private readonly _views: ChartViews;
  private readonly _content: ChartContent;
  private readonly _events: DefinitionEvents;
  private _isLoading = false;

  constructor(chart: Chart, views: ChartViews, content: ChartContent, events: DefinitionEvents) {
    this._chart = chart;
    this._views = views;
    this._content = content;
    this._events = events;
  }

  follow(flags: ChangeFlags): void {
    const [chart, content] = [this._chart, this._content];
    const type = chart.vizType();

    this._events.tell(flags);
    if (flags.vizTypeChanged) {
      content.showView(type);
    }
    if (this._isLoading) {
      return;
    }
    if (flags.vizTypeChanged) {
      this._followType(type);
    }
    const view = this._views.present;
    if (!view) {
      return;
    }
    if (flags.feedingItemsChanged && !ChartTypeUtil.isGeo(type) && !chart._inUpdatingProperty()) {
      this._askForData(view, type);
      return;
    }
    view.modelChanged(chart._vizModel(), flags);
    if (flags.extensionValuesChanged) {
      this._followTrellisSetting();
    }
    if ((flags.vizTypeChanged || flags.feedingItemsChanged) && content.mustRecreate()) {
      content.recreate();
    }
  }

  /** The work changes the definition, and draws the chart itself. */
  load(work: () => void): void {
    this._isLoading = true;
    try {
      work();
    } finally {
      this._isLoading = false;
    }
  }

  private _followType(type: string | null): void {
    const content = this._content;
    if (!this._chart._inUpdatingProperty() && type && this._views.present) {
      content.properties = this._views.present.resetProperties(content.properties, type);
    }
    content.moveAxes(type);
    this._chart._dispatchPropertyEvent(
      new ChartEvent(ChartEvent.VIZTYPE_CHANGED, this._chart, { type }),
    );
  }

  /** Another control has fed the chart, and only the host has the data for it. */
  private _askForData(view: View, type: string | null): void {
    if (this._chart.vizTitleMode() !== 'manual') {
      const { properties } = this._content;
      properties.title = { ...properties.title, text: view.getTitleByFeeding().trim() };
    }
    view.showLoadingIcon();
    const datasetType = ChartTypeUtil.getDatasetType(type);
    this._chart._dispatchPropertyEvent(
      new FeedEvent(FeedEvent.FEEDS_CHANGED, this._chart, {
        datasetType,
        feeds: this._chart.feeds(),
      }),
    );
  }

  private _followTrellisSetting(): void {
    const isEnabled = this._chart._vizModel().extensionValues().feedingPanel?.enableTrellis;
    if (isEnabled !== undefined && isEnabled !== this._views.isTrellisEnabled) {
      this._views.enableTrellis(isEnabled);
    }
  }
}
export default DefinitionFollower;

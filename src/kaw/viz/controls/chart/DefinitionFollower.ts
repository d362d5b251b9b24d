import type { PropertyTree } from '../../framework/core/options.ts';
import FeedEvent from '../common/events/FeedEvent.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import VizUtils from '../common/utils/VizUtils.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import type { Chart } from './Chart.ts';
import type ChartContent from './ChartContent.ts';
import type ChartViews from './ChartViews.ts';
import type DefinitionEvents from './DefinitionEvents.ts';
import ChartEvent from './views/ChartEvent.ts';
import type { View } from './views/View.ts';

/** Where info charts have those of their axes. */
const INFO_SCALES = ['primaryScale', 'secondaryScale'].map((scale) => ['plotArea', scale]);

/** In the ids of types whose marks stand on each other, or show shares. */
const ADDING_UP = /100_|stacked|area|mekko|waterfall/g;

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
  /** What the axes show, or have shown before a chart without any, such as a pie. */
  private _shown = '';

  constructor(chart: Chart, views: ChartViews, content: ChartContent, events: DefinitionEvents) {
    this._chart = chart;
    this._views = views;
    this._content = content;
    this._events = events;
  }

  follow(flags: ChangeFlags): void {
    const [chart, content] = [this._chart, this._content];
    const type = chart.vizType();
    const former = this._shown;
    if (VizUtils.getValueAxis(type)) {
      this._shown = shownBy(chart);
    }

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
    // what has shown one member after another shows the sums of all again
    const isPlayedOut = flags.sliceDimensionChanged && !chart._vizModel().playerField();
    if ((this._shown !== former || isPlayedOut) && !chart._inUpdatingProperty()) {
      this._freeScales(type);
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

  /** The ranges of the axes go by the data again: those of other values would cut these off. */
  private _freeScales(type: string | null): void {
    const { properties } = this._content;
    const scales = (VizUtils.getValueAxis(type) ?? []).map((axis) => [axis, 'scale']);
    const change: PropertyTree = {};

    for (const [part, scale] of [...scales, ...INFO_SCALES]) {
      if (properties[part]?.[scale]?.fixedRange) {
        change[part] = { ...change[part], [scale]: { fixedRange: false } };
      }
    }
    if (Object.keys(change).length > 0) {
      this._chart.vizProperties(change);
    }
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

/** What decides how far the values reach: the fields on each feed, and whether they are added up. */
function shownBy(chart: Chart): string {
  const fields = chart
    .feeds()
    .flatMap((feed) => (feed.values() ?? []).map((field) => [feed.id(), field.id()]));
  return JSON.stringify([chart.vizType()!.match(ADDING_UP), fields]);
}

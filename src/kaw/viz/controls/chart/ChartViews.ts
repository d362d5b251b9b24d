/*
 * Swaps and feeds the view behind a chart control. A type leads to a view class, and the view is
 * replaced only when that class differs, with the old one's state kept under its class for a later
 * return. A new view gets its settings, listeners and size before its state is loaded. What it
 * reports goes back through the chart, as a method call, a change of the model or an event.
 */
import CSSConst from '../common/constants/CSSConst.ts';
import type Event from '../common/events/Event.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import createPart from '../common/utils/createPart.ts';
import type { Chart } from './Chart.ts';
import dropFeeding from './dropFeeding.ts';
import ViewManager, { type ViewClass } from './ViewManager.ts';
import ChartEvent from './views/ChartEvent.ts';
import type { DroppedAnalysis } from './views/DropZone.ts';
import type { EngineListener } from './views/types.ts';
import type { View } from './views/View.ts';

/** These of a view's events become events of the control. */
const OWN_EVENTS = [
  ChartEvent.CHANGED_SELECTED_DATA,
  ChartEvent.SELECT_PROPERTY_ZONE,
  ChartEvent.PROPERTY_ZONES_CHANGED,
];

/** Keeps the view that draws the present type of a chart. Types of one family share it. */
export class ChartViews {
  present: View | null = null;
  isTrellisEnabled: boolean;
  /** Listeners of the engine's charts, by names such as "initialized.titleEditor". */
  readonly listeners: Record<string, EngineListener> = {};

  private readonly _chart: Chart;
  private readonly _layout$: JQuery<HTMLElement>;
  /**
   * Class of the present view, and the key under which its state is kept when another view takes
   * over.
   */
  private _class: ViewClass | undefined;
  /** What the other views had besides the chart's properties, for when their types come back. */
  private readonly _states = new Map<ViewClass, unknown>();

  constructor(chart: Chart) {
    this._chart = chart;
    this.isTrellisEnabled = chart._uiConfig.enableTrellis !== false;
    this._layout$ = createPart(`${CSSConst.CHART_PREFIX}layout`).appendTo(chart._dom$);
  }

  /** Answers whether the type needed another view. */
  show(type: string | null): boolean {
    // Compares classes rather than types, so going from one type to another with the same class
    // keeps the view and answers false. The first call creates a view even for a null type.
    const viewClass = ViewManager.getViewClass(type);
    if (this.present && this._class === viewClass) {
      return false;
    }
    if (this.present) {
      // The state has to be saved before the view is destroyed, and under the old class, which is
      // overwritten just below.
      this._states.set(this._class!, this.present.save());
      this.present.destroy();
    }
    this._class = viewClass;
    this.present = this._create(viewClass, type);
    // A class shown for the first time since the last load has no entry here, so its view is
    // loaded with undefined.
    this.present.load(this._states.get(viewClass));
    return true;
  }

  /** Another chart begins: a saved one has a state of its own, a new one none. */
  load(state?: unknown): void {
    // States kept from the former chart would otherwise come back with their types in the new one.
    this._states.clear();
    this.present?.load(state);
  }

  enableTrellis(isEnabled: boolean): void {
    this.isTrellisEnabled = isEnabled;
    this.present?.enableTrellis(isEnabled);
  }

  /** Fills the control's element. */
  resize(): void {
    const size = this._size();
    this._layout$.css({ ...size, visibility: 'visible', display: 'block' });
    this.present?.size(size);
  }

  destroy(): void {
    this.present?.destroy();
    this.present = null;
  }

  private _create(viewClass: ViewClass, type: string | null): View {
    const chart = this._chart;
    const {
      useBuiltInPropertyZoneInteraction,
      useDefaultChartSizeForTrellis,
      libFolderPath,
      enableMorphing,
    } = chart._uiConfig;
    // The model is handed over as a function, so the view gets the one the chart has at the time
    // of the call. The chart's methods are bound because the view calls them apart from the chart.
    const view = new viewClass(
      this._layout$,
      { type, useBuiltInPropertyZoneInteraction, useDefaultChartSizeForTrellis },
      libFolderPath,
      () => chart._vizModel(),
      {
        vizProperties: chart.vizProperties.bind(chart),
        vizCss: chart.vizCss.bind(chart),
        vizCssProperty: chart.vizCssProperty.bind(chart),
        vizOn: chart.vizOn.bind(chart),
        vizType: chart.vizType.bind(chart),
        selectedPropertyZone: chart.selectedPropertyZone.bind(chart),
        vizData: chart.vizData.bind(chart),
      },
    );
    view.enableTrellis(this.isTrellisEnabled);
    view.enableMorphing(enableMorphing !== false);
    this._listenTo(view);
    view.onEventMap(this.listeners);
    view.size(this._size());
    return view;
  }

  private _listenTo(view: View): void {
    const chart = this._chart;

    view.addEventListener(ChartEvent.TITLE_CHANGED, ({ data }: Event<{ text: string }>) =>
      chart.vizTitle(data.text),
    );
    view.addEventListener(ChartEvent.ANALYSIS_DROPPED, ({ data }: Event<DroppedAnalysis>) => {
      const type = chart.vizType() ?? '';
      const { zone, analysisObject, sourceFeedId } = data;
      // The value leaves its source feed before the drop is worked out, so the model is given the
      // finished feeds in a single change.
      const present = FeedUtils.withoutValue(chart.feeds(), sourceFeedId, analysisObject);
      const feeds = dropFeeding.drop(type, present, zone, analysisObject);
      chart._vizModel().feedingItems(feeds, this.isTrellisEnabled);
    });
    for (const type of [ChartEvent.CHART_CHANGED, ChartEvent.CHART_CHANGING]) {
      // These events are passed on as they are, while those of OWN_EVENTS are made anew with the
      // chart as their source.
      view.addEventListener(type, (event: Event) => chart._dispatchEvent(event));
    }
    for (const type of OWN_EVENTS) {
      view.addEventListener(type, ({ data }) =>
        chart._dispatchEvent(new ChartEvent(type, chart, data)),
      );
    }
    view.addEventListener(ChartEvent.DISPATCH_PROPERTY_EVENT, ({ data }: Event<Event>) =>
      chart._dispatchPropertyEvent(data),
    );
  }

  private _size(): { width: number; height: number } {
    const element$ = this._chart._dom$;
    // An element without a measurable size counts as 0 by 0.
    return { width: element$.width() ?? 0, height: element$.height() ?? 0 };
  }
}
export default ChartViews;

/** The content of an analytical card: one chart of the card's data. */
import deepEqual from '../../../base/util/deepEqual.ts';
import requireModule from '../../../base/util/requireModule.ts';
import type { PlaceholderBase } from '../../../f/cards/loading/PlaceholderBase.ts';
import type { Popover } from '../../../viz/zt5/controls/Popover.ts';
import type { VizFrame } from '../../../viz/zt5/controls/VizFrame.ts';
import type { FlattenedDataset } from '../../../viz/zt5/data/FlattenedDataset.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Event } from '../../base/Event.ts';
import { Lib } from '../../core/Lib.ts';
import type { ListBinding } from '../../model/ListBinding.ts';
import type { StaticConfiguration } from '../manifest.ts';
import BindingHelper from '../util/BindingHelper.ts';
import BindingResolver from '../util/BindingResolver.ts';
import cardLog from '../util/cardLog.ts';
import cardText from '../util/cardText.ts';
import type { Manifest } from '../util/Manifest.ts';
import AnalyticalContentRenderer from './AnalyticalContentRenderer.ts';
import type { AnalyticalSection, FieldSection } from './analytical/AnalyticalSection.ts';
import chartSettings from './analytical/chartSettings.ts';
import warnOfHiddenRows from './analytical/warnOfHiddenRows.ts';
import { BaseContent } from './BaseContent.ts';

// The chart library is a file of its own, so its modules are named and never imported.
const CHART = 'kaw/viz/zt5/controls/VizFrame';
const FEED = 'kaw/viz/zt5/controls/common/feeds/FeedItem';
const DATASET = 'kaw/viz/zt5/data/FlattenedDataset';
const MEASURE = 'kaw/viz/zt5/data/MeasureDefinition';
const DIMENSION = 'kaw/viz/zt5/data/DimensionDefinition';
const POPOVER = 'kaw/viz/zt5/controls/Popover';

export class AnalyticalContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.AnalyticalContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: AnalyticalContentRenderer,
    });
  }

  declare _configuration: AnalyticalSection;
  /** Missing where the section names no chart type. */
  declare _chart: VizFrame | undefined;
  declare _oPopover: Popover | undefined;
  /** What the chart has read beside its rows, such as the value of a filter. */
  declare _valuesBesideRows: readonly unknown[] | undefined;

  constructor(...args: Arguments<AnalyticalContent>) {
    super(...args);
  }

  override exit(): void {
    this.getCardInstance()?.detachStateChanged(this._followOtherData, this);
    this._oPopover?.destroy();
    this._oPopover = this._chart = undefined;
    super.exit();
  }

  /** The popover brings lists and forms with it, so only a card that may show one loads it. */
  override async loadDependencies(manifest?: Manifest): Promise<unknown> {
    await Lib.load('kaw.viz').catch(() =>
      Promise.reject('Analytical content type is not available with this distribution.'),
    );
    const popover = manifest?.get('/kaw.card/content/popover/active') ? [POPOVER] : [];
    return Promise.all(
      [CHART, FEED, ...popover, DATASET, MEASURE, DIMENSION].map((name) => requireModule(name)),
    );
  }

  override createLoadingPlaceholder(section: AnalyticalSection): PlaceholderBase {
    const Placeholder = kaw.ui.requireSync('kaw/f/cards/loading/AnalyticalPlaceholder');
    const chartType = typeof section.chartType === 'string' ? section.chartType : '';
    return new Placeholder({
      chartType,
      minHeight: AnalyticalContentRenderer.getMinHeight(section),
    });
  }

  override _needsDocument(): boolean {
    return false;
  }

  /** The chart gets its data, feeds and properties when the data is there. */
  override applyConfiguration(): void {
    if (!this.getParsedConfiguration().chartType) {
      cardLog.error('"kaw.card".content.chartType is mandatory property.');
      this.fireEvent('_actionContentReady');
      return;
    }
    const section = this._resolveSection();
    const type = chartSettings.vizType(section);
    const Chart = kaw.ui.requireSync(CHART);
    const chart = new Chart({
      uiConfig: { applicationSet: 'norva' },
      width: '100%',
      height: '100%',
    });

    if (this.getCardInstance()._isDrawnByHost()) {
      // the host asks for images, and each is drawn for itself
      chart._rest();
    }
    this._chart = chart.setVizType(type);
    this.setAggregation('_content', chart);
    this._attachActions(chart, section);
    if (section.popover?.active) {
      this._attachPopover(chart);
    }
    this.getCardInstance().attachStateChanged(this._followOtherData, this);
  }

  override onDataChanged(): void {
    const chart = this._chart;
    if (!chart) {
      return;
    }

    this._updateChart(chart);
    const table = chart._getVizDataset()?._FlatTableD;
    warnOfHiddenRows(chart.getVizType(), table);
    if (table?._data.length > 0) {
      this.hideNoDataMessage();
    } else {
      this.showNoDataMessage({
        illustrationType: 'kawIllus-NoEntries',
        title: cardText('CARD_NO_ITEMS_ERROR_LISTS'),
      });
    }
  }

  override _getEntries(): ListBinding | undefined {
    return this._chart?.getDataset()?.getBinding('data');
  }

  /** A filter may choose the chart's type or measure, and a header bring its title, without new rows. */
  _followOtherData(): void {
    if (this._valuesBesideRows && !deepEqual(this._readBesideRows(), this._valuesBesideRows, 100)) {
      this.onDataChanged();
    }
  }

  _readBesideRows(): unknown[] {
    const { data, actions, popover, ...shown } = this.getParsedConfiguration();
    return BindingHelper.getNamedParts(shown).map(({ path, model }) =>
      this.getModel(model)?.getProperty(path!, this.getBindingContext(model)),
    );
  }

  /** The app gets the data as a picture, so the columns come without values. */
  override getStaticConfiguration(): StaticConfiguration {
    const { data, ...section } = withoutRowBindings(this.getParsedConfiguration());
    return BindingResolver.resolveValue(section, this, this.getBindingContext()?.getPath(), true);
  }

  /** What holds for the whole chart. Actions are resolved when they fire. */
  _resolveSection(): AnalyticalSection {
    const { data, actions, popover, ...rest } = withoutRowBindings(this.getParsedConfiguration());
    const section = { ...rest, popover: popover && { active: popover.active } };
    return { ...BindingResolver.resolveValue(section, this, '/'), actions };
  }

  /** Resolved values go through setters: as settings, those with braces would be read as bindings. */
  _updateChart(chart: VizFrame): void {
    const section = this._resolveSection();
    const feeds = chartSettings.feeds(section);
    const Feed = kaw.ui.requireSync(FEED);
    this._valuesBesideRows = this._readBesideRows();

    chart.destroyDataset().destroyFeeds();
    chart.setDataset(this._getDataset(section));
    for (const { uid, type, values } of feeds) {
      chart.addFeed(new Feed().setUid(uid).setType(type).setValues(values));
    }
    chart.setVizType(chartSettings.vizType(section));
    chart.setVizProperties(chartSettings.vizProperties(section));
  }

  _getDataset(resolved: AnalyticalSection): FlattenedDataset {
    const { dimensions, measures } = this.getParsedConfiguration();
    const Dataset = kaw.ui.requireSync(DATASET);
    const Dimension = kaw.ui.requireSync(DIMENSION);
    const Measure = kaw.ui.requireSync(MEASURE);
    const { reuse } = BindingHelper;

    return new Dataset({
      dimensions: (dimensions ?? []).map(({ value, displayValue }, index) =>
        new Dimension({ value: reuse(value), displayValue: reuse(displayValue) })
          .setName(chartSettings.nameOf(resolved.dimensions![index]))
          .setDataType(resolved.dimensions![index].dataType),
      ),
      measures: (measures ?? []).map(({ value }, index) =>
        new Measure({ value: reuse(value) }).setName(
          chartSettings.nameOf(resolved.measures![index]),
        ),
      ),
      data: { path: this._data.getItemsPath() || this.getBindingContext()?.getPath() || '/' },
    });
  }

  _attachActions(chart: VizFrame, { actions, actionableArea }: AnalyticalSection): void {
    const cardActions = this.getActions()!;
    const options = { area: 'Content', actions, control: this } as const;

    if (actionableArea === 'Chart') {
      cardActions.setBindingPathResolver((event) => this._getContextPath(event));
      cardActions.attach({ ...options, actionControl: chart, eventName: 'selectData' });
    } else {
      cardActions.attach({ ...options, eventName: 'press' });
    }
  }

  _attachPopover(chart: VizFrame): void {
    const ChartPopover = kaw.ui.requireSync(POPOVER);
    const [entry] = this.getParsedConfiguration().popover?.actionsStrip ?? [];
    const popover = new ChartPopover();

    this._oPopover?.destroy();
    this._oPopover = popover;
    popover.connect(chart.getVizUid());
    if (!entry?.actions?.length) {
      return;
    }

    const offerFor = (path: string | undefined) => {
      const { text, actions } = BindingResolver.resolveValue(entry, this, path);
      const [{ type, parameters }] = actions!;
      const press = () => this.getActions()?.fireAction(chart, type!, parameters);
      popover.setActionItems([{ type: 'action', text, press }]);
    };
    chart.attachSelectData((event) => offerFor(this._getContextPath(event)));
    // the point that is shown need not be the first of a selection, nor a newly selected one
    popover.attachEvent('_pointShown', (event: Event) =>
      offerFor(this._getRowPath(event.getParameter('point'))),
    );
  }

  /** The path of the row whose data point has been selected. */
  _getContextPath(selection: Event): string | undefined {
    const first = selection.getParameter('data')?.[0];
    // a chart of very many points tells runs of them, each with the row of its first
    return this._getRowPath(selection.getParameter('type') === 'range' ? first : first?.data);
  }

  _getRowPath(point: object | undefined): string | undefined {
    return this._chart?.getDataset()?.findContext?.(point)?.getPath();
  }
}

export default AnalyticalContent;

/** Without a row, their formatters would be called with nothing. */
function withoutRowBindings(section: AnalyticalSection): AnalyticalSection {
  const strip = ({ value, displayValue, ...rest }: FieldSection) => rest;
  const { dimensions, measures } = section;
  return { ...section, dimensions: dimensions?.map(strip), measures: measures?.map(strip) };
}

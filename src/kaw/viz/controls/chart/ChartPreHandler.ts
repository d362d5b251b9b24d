import CrosstableDataset from '../../api/data/CrosstableDataset.ts';
import FlatTableDataset from '../../api/data/FlatTableDataset.ts';
import type { CrosstableValue } from '../../framework/chartmodel/datasetTypes.ts';
import DatasetType from '../common/constants/DatasetType.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import AnalyticalType from '../common/feeds/AnalyticalType.ts';
import FeedItem from '../common/feeds/FeedItem.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import LangManager from '../common/managers/LangManager.ts';
import type { Saved } from '../common/records.ts';
import FakeDataUtils from '../common/utils/FakeDataUtils.ts';
import InfoChartUtil from '../common/utils/InfoChartUtil.ts';
import Utils from '../common/utils/Utils.ts';
import VizUtils from '../common/utils/VizUtils.ts';
import type { VizOptions } from './ChartContent.ts';
import InfoChartView from './views/InfoChartView.ts';

/**
 * Prepares what reaches the chart control for the info engine, which names fields by id: the data gets
 * the ids of what is fed, and where the host wants it a classic chart becomes an info chart.
 */
export class ChartPreHandler {
  private readonly _usesInfoChart: boolean;

  constructor({ useInfoChart }: { useInfoChart?: boolean } = {}) {
    this._usesInfoChart = useInfoChart === true;
  }

  /** Changes the saved chart in place, and answers it. */
  preLoadChart(saved: Saved): Saved {
    const { type, vizInstance } = saved;
    const feeds: FeedItem[] = FeedItem.fromJSON(saved.feedingItems) ?? [];
    const val = vizInstance?.data?.val;

    if (InfoChartUtil.isInfoChart(type)) {
      nameFields(feeds, val);
      return saved;
    }
    const infoType = this._infoTypeOf(type);
    if (!infoType) {
      return saved;
    }
    saved.type = infoType;
    if (vizInstance) {
      vizInstance.type = infoType;
      vizInstance.properties = InfoChartUtil.buildInfoProperties(type, vizInstance.properties);
      if (val && vizInstance.data.type === DatasetType.CrosstableDataset) {
        nameEntries(type, feeds, val);
        const table = InfoChartUtil.buildInfoDataset(crosstableOf(val));
        vizInstance.data = { type: DatasetType.FlatTableDataset, val: table.data() };
      }
      vizInstance.feeding = InfoChartView.feedingOf(infoType, feeds);
    }
    return saved;
  }

  /** A chart with properties has a title. */
  preCreateViz(options: VizOptions): VizOptions {
    const result = this.preVizUpdate(options);
    if (result.properties) {
      result.properties.title ??= {};
      result.properties.title.text ||= LangManager.get('IDS_DEFAULTCHARTTITLE');
    }
    return result;
  }

  /** Without a type the options are for the present chart. */
  preVizUpdate(
    options: VizOptions,
    present?: { type: string | null; feeds: FeedItem[] },
  ): VizOptions {
    const { type, feeds: given } = options;
    const data = options.data as CrosstableDataset | null | undefined;
    const feeds = (Array.isArray(given) ? given : given?.value) ?? undefined;
    const presentType = !type && this._usesInfoChart && InfoChartUtil.getVizType(present?.type);

    if (presentType && data?._CrosstableD && !VizUtils.hasFakeData(data)) {
      const table = named(presentType, feeds ?? present!.feeds, data);
      return { ...options, data: InfoChartUtil.buildInfoDataset(table) };
    }

    if (InfoChartUtil.isInfoChart(type)) {
      // placeholders have no fields of what is fed
      if (feeds && data && !VizUtils.hasFakeData(data)) {
        const table = (options.data as FlatTableDataset).data();
        nameFields(feeds, table);
        options.data = new FlatTableDataset(table);
      }
      return options;
    }
    const infoType = this._infoTypeOf(type);
    if (!type || !infoType) {
      return options;
    }
    return {
      ...options,
      type: infoType,
      ...(data && {
        data: InfoChartUtil.buildInfoDataset(feeds ? named(type, feeds, data) : data),
      }),
      properties: InfoChartUtil.buildInfoProperties(type, options.properties),
    };
  }

  private _infoTypeOf(type: unknown): string | null {
    return this._usesInfoChart ? InfoChartUtil.getInfoType(type) : null;
  }
}
export default ChartPreHandler;

function crosstableOf(value: CrosstableValue): CrosstableDataset {
  const dataset = new CrosstableDataset();
  dataset.data(value);
  return dataset;
}

function named(
  type: string,
  feeds: readonly FeedItem[],
  data: CrosstableDataset,
): CrosstableDataset {
  const copy = Utils.clone(data.data())!;
  nameEntries(type, feeds, copy);
  return crosstableOf(copy);
}

/** What stands for a value in the data: of a hierarchy each level down to the selected one. */
function entriesOf(
  value: AnalysisObject,
  idOf: (level: ReturnType<AnalysisObject['shownLevels']>[number]) => string | undefined,
): { name: string; id?: string }[] {
  switch (value.type()) {
    case AnalyticalType.MND:
      return [];
    case AnalyticalType.HIERARCHY:
      return value.shownLevels().map((level) => ({ name: level.name(), id: idOf(level) }));
    default:
      return [{ name: value.name(), id: value.id() }];
  }
}

/** Gives the fields of a flat table the ids of what is fed. A name that stands for two things gives none. */
function nameFields(feeds: readonly FeedItem[], table: Saved | null | undefined): void {
  const entries = feeds
    .flatMap((feed) => feed.values() ?? [])
    .flatMap((value) => entriesOf(value, (level) => level.analysis()?.id()));
  const ids = new Map(entries.map(({ name, id }) => [name, id]));

  if (ids.size === entries.length) {
    for (const field of table?.metadata?.fields ?? []) {
      field.id = field.id === field.name ? (ids.get(field.name) ?? field.id) : field.id;
    }
  }
}

/** The same for the dimensions and measures of a cross table. */
function nameEntries(type: string, feeds: readonly FeedItem[], table: CrosstableValue): void {
  const { feeding } = FakeDataUtils.buildFakeData(type, feeds, Utils.clone(table));

  for (const { feedId, binding } of feeding) {
    const parts = binding.map(({ type: kind, index = 0 }) => {
      const list = table[kind as keyof CrosstableValue];
      return list?.[index - 1]?.data as { name: string; id?: string }[] | undefined;
    });
    const entries = parts.find((part) => !!part);
    const values = (FeedUtils.getFeed(feeds, feedId)?.values() ?? []).flatMap((value) =>
      entriesOf(value, (level) => level.id()),
    );
    let position = 0;

    for (const { name, id } of values) {
      if (entries?.[position]?.name === name) {
        entries[position].id = id;
        position++;
      }
    }
  }
}

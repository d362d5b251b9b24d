import jQuery from '../../../../ui/dom/jQuery.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type { ChartData, ChartFeeding } from '../../common/chartContents.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import type FeedItem from '../../common/feeds/FeedItem.ts';
import type { Saved } from '../../common/records.ts';
import className from '../../common/utils/className.ts';
import type { RawTable } from '../../common/utils/IncompleteGhost.ts';
import type { InfoFeeding } from '../../common/utils/InfoChartUtil.ts';
import ChartEvent from './ChartEvent.ts';
import type { ChartChanges, ChartOptions, EngineChart } from './parts/createEngineChart.ts';
import View from './View.ts';

/** Shows the data itself, as a table of the document. */
export class TableView extends View {
  static {
    className(this, 'kaw.viz.controls.chart.views.TableView');
  }

  override _createChartInstance(): void {
    this._destroyChartInstance();
    this._updateDescriptionByOptions(this._options);
    this._chart = new DrawnTable(this._options, this._layers.chart$);
    this._postVizProcess(this._options);
    this._raise(ChartEvent.CHART_CHANGED, this._chart);
    this._onEventMap.initialized?.({ name: 'initialized' });
  }

  /** The ids of what is fed, which a host needs to tell which columns are meant. */
  override buildFeedings(_type: string, _data: unknown, feeds: FeedItem[]): InfoFeeding {
    return Object.fromEntries(
      feeds.map((feed) => [feed.id(), (feed.values() ?? []).map((value) => value.id())]),
    );
  }

  override supportUpdate(): boolean {
    return false;
  }

  override getValidProperties(properties: PropertyTree): PropertyTree {
    return properties;
  }
}
export default TableView;

/** The table, with the interface that a chart has. */
class DrawnTable implements EngineChart {
  private readonly _options: ChartOptions;
  private readonly _table$: JQuery<HTMLElement>;

  constructor(options: ChartOptions, container$: JQuery<HTMLElement>) {
    this._options = { ...options };
    this._table$ = jQuery<HTMLElement>('<table></table>')
      .addClass(`${CSSConst.CHART_PREFIX}table`)
      .appendTo(container$);
    this._draw();
  }

  on(): void {}

  off(): void {}

  update(changes: ChartChanges): void {
    Object.assign(this._options, changes);
    this._draw();
  }

  data(): ChartData | null | undefined;
  data(data: RawTable): void;
  data(data?: RawTable) {
    return data ? this.update({ data }) : this._options.data;
  }

  feeding(): ChartFeeding | null | undefined;
  feeding(feeding: InfoFeeding): void;
  feeding(feeding?: InfoFeeding) {
    return feeding ? this.update({ feeding }) : this._options.feeding;
  }

  properties(): PropertyTree;
  properties(properties: PropertyTree): void;
  properties(properties?: PropertyTree) {
    return properties ? this.update({ properties }) : (this._options.properties ?? {});
  }

  css(): string | null | undefined;
  css(css: string): void;
  css(css?: string) {
    return css === undefined ? this._options.css : this.update({ css });
  }

  cssProperty(): undefined {
    return undefined;
  }

  selection(): [] {
    return [];
  }

  description(): { type: string } {
    return { type: this._options.type };
  }

  action(): undefined {
    return undefined;
  }

  size(): void {}

  feedingZone(): [] {
    return [];
  }

  propertyZone(): [] {
    return [];
  }

  toJSON({ emptyDataset }: { emptyDataset?: boolean } = {}): Saved {
    const { data, ...options } = this._options;
    return { ...options, data: { type: 'JSON', val: emptyDataset ? {} : data } };
  }

  destroy(): void {
    this._table$.remove();
  }

  private _draw(): void {
    const { columns = [], rows = [] } = (this._options.data ?? {}) as Partial<RawTable>;
    const row = (cell: string, values: readonly unknown[]) =>
      jQuery('<tr></tr>').append(
        values.map((value) => jQuery(`<${cell}></${cell}>`).text(String(value ?? ''))),
      );
    this._table$
      .empty()
      .append(jQuery('<thead></thead>').append(row('th', columns)))
      .append(jQuery('<tbody></tbody>').append(rows.map((values) => row('td', values))));
  }
}

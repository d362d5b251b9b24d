import type { Series } from '../../../../framework/chartmodel/types.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import ObjectUtils from '../../../../framework/common/util/ObjectUtils.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import metrics from '../../../layout/metrics.ts';
import dataExtent from '../../../scales/dataExtent.ts';
import TimeScaleUtil, { type TimeSpan } from '../../../scales/TimeScaleUtil.ts';
import type ValueScale from '../../../scales/ValueScale.ts';
import type { ChartData, ValueFeed } from '../../../views/ChartData.ts';
import type { Point } from '../../contracts.ts';
import BaseColumnPlot from '../../plots/BaseColumnPlot.ts';
import ValueAxisUtils from '../../util/ValueAxisUtils.ts';
import type TimeYPlotArea from '../TimeYPlotArea.ts';

const GLOBAL_DOMAINS = ['globalDomain', 'globalDomain2'];

/** Fits the value axes to the times in sight while the plot scrolls, with "interaction.syncValueAxis". */
export class ValueAxisSync {
  private readonly _area: TimeYPlotArea;
  private readonly _windowScales = new Map<ValueFeed, ValueScale>();

  constructor(area: TimeYPlotArea) {
    this._area = area;
  }

  /** While a fit is under way: the feed's scale over the values in sight. */
  scaleOf(feed: ValueFeed): ValueScale | undefined {
    return this._windowScales.get(feed);
  }

  /** An axis keeps room for the labels of the whole domain, so that the plot stays in its place. */
  publishGlobalDomains(): void {
    const status = this._area._runtime.statusManager();

    for (const [feed, axis] of this._area._valueAxes) {
      const defaultValue = axis.getData()?.scale?.getDomain();
      status.add(GLOBAL_DOMAINS[feed === 'valueAxis2' ? 1 : 0], { defaultValue, readonly: true });
    }
  }

  /** Those of an earlier drawing would keep room for labels that a new layout does not have. */
  withdrawGlobalDomains(): void {
    for (const name of GLOBAL_DOMAINS) {
      this._area._runtime.statusManager().remove(name);
    }
  }

  follow(offset: Point): void {
    const area = this._area;
    const shown = area._plot.getData();
    const isOn = area._properties.origin.get('interaction.syncValueAxis');
    if (!isOn || !shown?.timeAxis || area._isPercentageChart() || area._roughSize.height <= 0) {
      return;
    }
    const data = this._fitted(shown, area._timesAt(offset, shown.timeAxis.scale));
    const domainsOf = (of: ChartData) =>
      [...area._valueAxes.keys()].map((feed) => of[feed]?.scale.getDomain());
    if (ObjectUtils.deepEqual(domainsOf(data), domainsOf(shown))) {
      return;
    }

    area._setPlotData(data);
    area._categoryAxis.setHasNegativeValue(DataUtils.hasNegativeValue(data));
    for (const [feed, axis] of area._valueAxes) {
      axis.setData(data[feed] ?? {}, true).update();
    }
  }

  private _fitted(shown: ChartData, window: TimeSpan): ChartData {
    const area = this._area;
    const data = { ...shown };
    const range = [0, metrics.PLOT.ROUGH_SHARE * area._roughSize.height];

    for (const feed of area._valueAxes.keys()) {
      const item = shown[feed];
      if (item) {
        this._windowScales.set(feed, this._scaleOver(window, feed, shown));
        data[feed] = { ...item, ...area._scaleFor(feed, range) };
      }
    }
    this._windowScales.clear();
    if (data.valueAxis && data.valueAxis2) {
      area._syncValueItems(data.valueAxis, data.valueAxis2);
    }
    return data;
  }

  /** Fixed ends stay; a window without values has the scale of the whole chart. */
  private _scaleOver(window: TimeSpan, feed: ValueFeed, data: ChartData): ValueScale {
    const whole = this._area._sourceScale(feed);
    const values = this._valuesIn(window, feed, data).filter(TypeUtils.isNumeric).map(Number);
    if (values.length === 0) {
      return whole;
    }
    const fixed = whole.getDomainFixed();
    const domain = ValueAxisUtils.getValueExtent(values).map((end, side) =>
      fixed[side] ? whole.getDomain()[side] : end,
    );
    return ValueAxisUtils.createValueScale(domain, whole.getRange(), fixed, whole);
  }

  /** Of single marks, of the ends of stacks, and of trend lines. */
  private _valuesIn([from, to]: TimeSpan, feed: ValueFeed, { series = [] }: ChartData): unknown[] {
    const area = this._area;
    const plot = area._plot instanceof BaseColumnPlot ? area._plot : undefined;
    const inSight = series.map((items: Series) =>
      items
        .filter((item) => item !== undefined)
        .filter((item) => TimeScaleUtil.timeOf(item) >= from && TimeScaleUtil.timeOf(item) <= to),
    );
    const stacked = inSight.filter(
      (_, index) => area._isStackedChart() && plot?._seriesType?.[index] !== 'line',
    );
    const { min, max } = dataExtent([stacked], feed, () => '');

    return [
      ...inSight.flat().flatMap((item) => area._getItemValues(item, feed)),
      min,
      max,
      ...(plot?._trendlines.valuesBetween(from, to) ?? []),
    ];
  }
}

export default ValueAxisSync;

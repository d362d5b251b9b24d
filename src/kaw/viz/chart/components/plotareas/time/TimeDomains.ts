import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import metrics from '../../../layout/metrics.ts';
import TimePlotHelper from '../../plots/TimePlotHelper.ts';
import type TimeYPlotArea from '../TimeYPlotArea.ts';

/** Widens spans of time until the marks at their ends fit. A span without any time stays as it is. */
const TimeDomains = {
  /** From half a period before the start of the first one to half a period after that of the last. */
  forColumns(area: TimeYPlotArea, span: readonly number[]): number[] {
    const chart = area._properties.origin;
    const utc = Boolean(chart.get('general.showAsUTC'));
    const starts = span.map((end) =>
      Number.isFinite(end)
        ? (TimeUtil.truncate(end, area._getMinTimeLevel(), utc, chart) ?? end)
        : end,
    );
    return padded(starts, TimeDomains.halfPeriod(area));
  },

  /** By the time that a marker covers on a plot of this width, where there are markers and free ends. */
  forLines(area: TimeYPlotArea, span: readonly number[], width: number): number[] {
    const marker = area._properties.origin.proxy('plotArea.marker');
    const { timeAxis, series = [] } = area._plot.getData() ?? {};
    const isDense = TimePlotHelper.isBigDensityMode(
      width,
      TimePlotHelper.getMaxSeriesLength(series),
    );
    if (span[0] === span[1]) {
      return padded(span, TimeDomains.halfPeriod(area));
    }
    if (!marker.get('visible') || timeAxis?.scale.isFixed() || isDense || !(span[0] < span[1])) {
      return [...span];
    }
    const room = (Number(marker.get('size')) || 0) + metrics.LINE.MARKER_MARGIN;

    return padded(
      span,
      area._categoryAxis._body.normalizePadding(((span[1] - span[0]) / width) * room),
    );
  },

  /** Half the time that each value has for itself. */
  halfPeriod(area: TimeYPlotArea): number {
    const step: number = area._properties.origin.get('timeAxis.step');
    return (TimeUtil.getPeriod(area._getMinTimeLevel()) * step) / 2;
  },
};

function padded([start, end]: readonly number[], pad: number): number[] {
  return [start - pad, end + pad];
}

export default TimeDomains;

import ZoomUtil from '../../util/ZoomUtil.ts';
import type TimeYPlotArea from '../TimeYPlotArea.ts';
import TimeDomains from './TimeDomains.ts';

/** A zoom, and the share of the domain that lies before the window. */
interface Transform {
  factor: number;
  skipped: number;
}

type End = number | null;

/** Zooms and scrolls to the window of the settings. Without a valid one the plot keeps its width. */
function applyTimeWindow(area: TimeYPlotArea, domain: readonly number[] = []): void {
  const plot = area._plot;
  const { width } = plot.getSize();
  const present = { factor: plot.getRealSize().width / width || 1, skipped: 0 };
  const [start, end] = ZoomUtil.getZoomRange(area._properties.origin, domain).map(ZoomUtil.toTime);

  area.isTruncatedWindowInput = false;
  const { factor, skipped } = ZoomUtil.isZoomRangeValid(start, end, domain)
    ? (againstOneEnd(area, domain, [start, end], present.factor) ??
      betweenTwoEnds(area, domain, [start ?? domain[0], end ?? domain[1]]))
    : present;

  area.zoom({ x: factor });
  if (skipped > 0 || area._properties.origin.get('interaction.syncValueAxis')) {
    area.scroll({ x: 0 - skipped * width * factor });
  }
}

/** Keeps the zoom. Nothing where both ends are given, or the plot would then show what lies beyond. */
function againstOneEnd(
  area: TimeYPlotArea,
  [first, last]: readonly number[],
  [start, end]: End[],
  factor: number,
): Transform | undefined {
  if (!ZoomUtil.isRangeIncomplete([start, end])) {
    return undefined;
  }
  const half = TimeDomains.halfPeriod(area);
  const reach = area.isColumnLike() ? half : 0;
  const shown = (last - first) / factor;
  const until = Math.min(end ?? last, last);
  const from = Math.max(first, start === null ? until + reach - shown : start - reach);

  return Math.floor(from + shown) > Math.ceil(end === null ? last : until + half)
    ? undefined
    : { factor, skipped: (from - first) / (last - first) };
}

/** Columns are shown whole. */
function betweenTwoEnds(
  area: TimeYPlotArea,
  domain: readonly number[],
  window: number[],
): Transform {
  const [first, last] = domain;
  const clamp = ([start, end]: number[]) => [Math.max(start, first), Math.min(end, last)];
  const isColumnLike = area.isColumnLike();
  const [start, end] = clamp(isColumnLike ? TimeDomains.forColumns(area, clamp(window)) : window);

  area.isTruncatedWindowInput = isColumnLike;
  return start < end
    ? { factor: (last - first) / (end - start), skipped: (start - first) / (last - first) }
    : { factor: 1, skipped: 0 };
}

export default applyTimeWindow;

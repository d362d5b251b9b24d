/** Says of each series of a chart with flexible series how it is drawn, stacked and grouped. */
import ContextBuilder from '../../chartmodel/ContextBuilder.ts';
import type { DataModel } from '../../chartmodel/DataModel.ts';
import type { Series, TrellisSeries } from '../../chartmodel/types.ts';
import type PropertyManager from '../../property/PropertyManager.ts';
import type { SemanticManager } from '../semantic/SemanticManager.ts';
import type { SeriesSettings } from '../semantic/SeriesStyles.ts';

interface DataShape {
  /**
   * Series types by the index of the measure within its feed: this list serves `valueAxis`, the
   * next one `valueAxis2`.
   */
  primaryAxis?: string[];
  secondaryAxis?: string[];
  /** The series types that are stacked. */
  stacked?: unknown;
}

const seriesTypes = ['bar', 'line', 'area'];

const ComboExShapeUtil = {
  /** Writes `data` and `settings` on the series. Other charts are left alone. */
  handleComboExShape(
    chartType: string,
    model: DataModel,
    properties: PropertyManager,
    semantics: SemanticManager,
  ): void {
    // A stacked column chart takes part only when `plotArea.series` is set; otherwise its series
    // are left alone.
    const isFlexibleStack =
      chartType === 'info/stacked_column' && Boolean(properties.origin.get('plotArea.series'));
    const isTrellis = chartType === 'info/trellis_combinationEx';
    if (!isFlexibleStack && !isTrellis && chartType !== 'info/combinationEx') {
      return;
    }

    const dataShape = properties.origin.get<DataShape | undefined>('plotArea.dataShape') ?? {};
    const frames = model.allSeries?.() ?? [
      isTrellis ? model.series<TrellisSeries>().flat(2) : model.series(),
    ];
    // The index starts again in each frame: frames of two and three series give 0, 1, 0, 1, 2.
    // Unstacked series at the same place in different frames can thus share a group.
    for (const [index, series] of frames.flatMap((frame) => [...frame.entries()])) {
      const data = ContextBuilder.buildBasic(model._bindingResults, series.seriesMeta ?? {});
      const wish = semantics.analyzeSeriesSettings(data);
      const { type, stack } = drawingOf(
        series,
        isFlexibleStack ? { ...wish, type: 'bar' } : wish,
        dataShape,
      );
      // In a flexible stack everything is a bar, so the stack alone separates the groups.
      // Elsewhere feed and type count too: a stacked bar may give `valueAxis_bar_s:valueAxisbar`,
      // an unstacked line at index 2 `valueAxis_line_2`. The `s:` keeps a stack named "2" apart
      // from that index.
      const group = isFlexibleStack
        ? `_${stack ?? ''}`
        : `${series.spec?.mndKey}_${type}_${stack ? `s:${stack}` : index}`;

      // Configurable, so that a later call can define both again on the same series.
      Object.defineProperties(series, {
        data: { value: data, writable: true, configurable: true },
        settings: { value: { ...wish, type, stack, group }, writable: true, configurable: true },
      });
    }
  },
};

function drawingOf(series: Series, wish: SeriesSettings, dataShape: DataShape): SeriesSettings {
  const { mndKey: feed, mndIdx: measure = 0 } = series.spec ?? {};
  let type = wish.type?.toLowerCase();
  // A wished type goes before the data shape, and an unknown one becomes a bar. Without a wish, a
  // feed other than the two value axes leaves the type undefined.
  if (type) {
    type = seriesTypes.includes(type) ? type : 'bar';
  } else if (feed === 'valueAxis' || feed === 'valueAxis2') {
    // With `primaryAxis` as `['bar']`, measure 0 of `valueAxis` is a bar and measure 1, which has
    // no entry, a line.
    type = dataShape[feed === 'valueAxis' ? 'primaryAxis' : 'secondaryAxis']?.[measure] || 'line';
  }

  // A stack named by the wish wins. Otherwise the name joins feed and type, so that bars of the
  // two axes are never piled on each other.
  const isStacked = Array.isArray(dataShape.stacked) && dataShape.stacked.includes(type);
  return { type, stack: wish.stack || (isStacked ? `${feed}${type}` : undefined) };
}

export default ComboExShapeUtil;

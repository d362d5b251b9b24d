import isEmptyObject from '../../../../base/util/isEmptyObject.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type { Selector } from '../../chartmodel/DataSelector.ts';
import type { DataContext } from '../../chartmodel/types.ts';
import FunctionUtils from '../util/FunctionUtils.ts';
import type { RuleSource } from './RuleSource.ts';
import type { RuleStyle, SeriesStyle } from './styles.ts';

/** How a series of a flexible chart is drawn. */
export interface SeriesSettings {
  type?: string;
  stack?: string;
}

const namesByPart: Record<keyof SeriesStyle, string[]> = {
  line: ['color', 'width', 'type'],
  area: ['color', 'opacity', 'visible'],
  dataPoint: ['color', 'pattern'],
};

/** The rules of one chart that style whole series. */
export class SeriesStyles {
  private readonly _source: RuleSource;
  private _paths: readonly string[] | null = null;

  constructor(source: RuleSource) {
    this._source = source;
  }

  /** Of several properties, the last that holds a style counts. */
  bind(paths: string | readonly string[] | null): void {
    this._paths = typeof paths === 'string' ? [paths] : paths;
  }

  /** Null while no property is bound; empty where no rule applies. */
  analyze(context: DataContext | null | undefined, part: keyof SeriesStyle): SeriesStyle | null {
    if (!this._paths) {
      return null;
    }
    if (this._paths.length === 0) {
      FunctionUtils.error('The line style property name is required');
    }

    const style = this._paths
      .map((path) => this._source.read<RuleStyle>(path))
      .findLast((value) => isPlainObject(value) && !isEmptyObject(value));
    const parsed = style && this._source.parse(style, namesByPart[part], style.others, part);
    const analysis = parsed && this._source.analyze(withMeasure(context), parsed);
    return analysis ? { [part]: analysis.properties } : {};
  }

  /** What the first matching entry of "plotArea.series" says. */
  settingsOf(context: DataContext): SeriesSettings {
    const entries =
      this._source.read<(SeriesSettings & { dataContext?: Selector })[]>('plotArea.series');
    const rules = (Array.isArray(entries) ? entries : [])
      .filter(Boolean)
      .map(({ dataContext, type, stack }) => ({
        dataContext: [dataContext],
        properties: { settings: { type, stack } },
      }));
    const parsed = this._source.parse({ rules }, 'settings');
    return this._source.analyze(withMeasure(context), parsed)?.properties.settings ?? {};
  }
}

/** Selectors find a measure by its key in a context, which a series has no single value for. */
function withMeasure(context: DataContext | null | undefined): DataContext | null | undefined {
  return context?.measureNames ? { [context.measureNames]: Number.NaN, ...context } : context;
}

export default SeriesStyles;

import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import type { SeriesStyle } from '../../../../framework/common/semantic/styles.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';
import Utils from '../../../common/utils/Utils.ts';
import fontFields from './fontFields.ts';

/** Members by the ids of their dimensions, or a list of such; without one, all data points are meant. */
export type RendererContext = Record<string, unknown> | readonly unknown[] | null | undefined;
export type Parameters = PropertyTree;

export interface ParameterEntry {
  ctx?: RendererContext;
  paras: Parameters;
}

export interface SavedRendererInfo {
  id: string;
  vizPath: string;
  implClassPath: string;
  generator: string;
  parameters: ParameterEntry[];
}

type Scope = 'all' | 'general' | 'specified';

const isPresent = (value: unknown) => value !== undefined && value !== null;
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

/**
 * The settings of one custom renderer of a chart, as they were made for all data points, for some of
 * them, or for single ones. The entry with the most members that fits a data point holds for it, so a new
 * entry begins with the settings of the one that held before.
 */
export class RendererInfoBase {
  readonly id: string;
  readonly vizPath: string;
  readonly implClassPath: string = '';
  /** The name of what makes the renderer. */
  readonly generator: string = '';
  _parameters: ParameterEntry[] = [];
  _fallbackParas: Parameters | undefined;

  constructor(id: string, vizPath: string) {
    this.id = id;
    this.vizPath = vizPath;
  }

  static fromJSON(saved: SavedRendererInfo): RendererInfoBase {
    const info = new this(saved.id, saved.vizPath);
    info._parameters = entriesOf(saved);
    return info;
  }

  /** Whether the first is contained in the second. */
  static _compareCtx(a: unknown, b: unknown): boolean {
    return isRecord(a) && isRecord(b)
      ? Object.keys(b).length > 0 &&
          Object.keys(a).every(
            (name) => Object.hasOwn(b, name) && RendererInfoBase._compareCtx(a[name], b[name]),
          )
      : a === b;
  }

  static _contextLength(ctx: RendererContext): number {
    return Object.keys(ctx ?? {}).length;
  }

  /** Whether charts of the type have what it draws. Several renderers may share their place. */
  suits(_chartType: string): boolean {
    return true;
  }

  /** What else says how series with these settings look, since legends know nothing of renderers. */
  _seriesStyle(_paras: Parameters): SeriesStyle | undefined {
    return undefined;
  }

  /** The same as rules, of which the first that fits counts. Those for single data points fit no series. */
  seriesRules(): { dataContext: unknown; properties: SeriesStyle }[] {
    const { _contextLength: lengthOf } = RendererInfoBase;
    const entries = [...this._parameters].sort((a, b) => lengthOf(b.ctx) - lengthOf(a.ctx));
    return entries.flatMap(({ ctx, paras }) => {
      const properties = this._seriesStyle(paras);
      return properties ? [{ dataContext: ctx ?? '*', properties }] : [];
    });
  }

  toJSON(): SavedRendererInfo {
    const { id, vizPath, implClassPath, generator } = this;
    return { id, vizPath, implClassPath, generator, parameters: Utils.clone(this._parameters) };
  }

  parameters(): ParameterEntry[] {
    return this._parameters;
  }

  /** Those for all data points, when the latest simplification found that they need no renderer. */
  fallbackParas(): Parameters | undefined {
    return this._fallbackParas;
  }

  /** Null when the data points of the context differ. */
  getProperty(ctx: RendererContext, name: string): unknown {
    const { _compareCtx, _contextLength } = RendererInfoBase;
    let current = this._startValue(ctx, name);
    let filled = 0;
    let candidate: ParameterEntry | undefined;

    for (const entry of this._parameters) {
      const value = entry.paras[name];
      const isInside = !ctx || _compareCtx(ctx, entry.ctx);
      if (isInside && !Utils.deepEqual(value, current)) {
        if (isPresent(current)) {
          return null;
        }
        current = value;
        filled++;
      } else if (ctx && _compareCtx(entry.ctx, ctx)) {
        const isCloser = !candidate || _contextLength(entry.ctx) > _contextLength(candidate.ctx);
        candidate = isCloser ? entry : candidate;
      }
    }
    if (filled === 1) {
      return null;
    }
    return candidate ? candidate.paras[name] : current;
  }

  /** More specific settings follow, and data points that two settings share get both. */
  setProperty(ctx: RendererContext, name: string, value: unknown): void {
    const own = this._parameters.find((entry) => isSame(entry.ctx, ctx));
    if (own) {
      own.paras[name] = value;
    } else {
      this._updatePropsGeneral(ctx, name, value);
    }
    this._updatePropsSpecified(ctx, name, value);
    this._mergeAndAddSeriesProps(ctx, name, value);
  }

  /** The entries that a renderer has to draw. */
  simplify(): ParameterEntry[] {
    const drawn: ParameterEntry[] = [];
    this._fallbackParas = undefined;
    for (const entry of this._parameters.filter(({ ctx }) => !ctx)) {
      if (this._renderGeneral(entry.paras)) {
        drawn.push(entry);
      } else {
        this._fallbackParas = entry.paras;
      }
    }
    const drawsAll = drawn.length > 0;
    this._iterate('specified', (entry) => {
      if (drawsAll || this._renderSpecified(entry.paras)) {
        drawn.push(entry);
      }
    });
    return drawn;
  }

  /** Whether an entry has another value for the parameter than the properties have under the key. */
  isConflict(properties: Parameters, key: string, name: string): boolean {
    return this._parameters.some(
      ({ paras }) =>
        !this._ignoreKey(key, paras, properties) &&
        paras[name] !== undefined &&
        paras[name] !== properties[key],
    );
  }

  _iterate(scope: Scope, visit: (entry: ParameterEntry) => void, ctx?: RendererContext): void {
    for (const entry of this._parameters) {
      const isVisited =
        scope === 'all' ||
        (scope === 'specified' && !!entry.ctx) ||
        (scope === 'general' && (!entry.ctx || RendererInfoBase._compareCtx(entry.ctx, ctx)));
      if (isVisited) {
        visit(entry);
      }
    }
  }

  /** Adds an entry, which begins with what has held for the context until now. */
  _updatePropsGeneral(ctx: RendererContext, name: string, value: unknown): void {
    let inherited: Parameters = {};
    let most = 0;
    if (ctx) {
      this._iterate(
        'general',
        (entry) => {
          const length = RendererInfoBase._contextLength(entry.ctx);
          if (!entry.ctx || length > most) {
            inherited = entry.paras;
            most = Math.max(most, length);
          }
        },
        ctx,
      );
    }
    this._parameters.push({ ctx, paras: { ...Utils.clone(inherited), [name]: value } });
  }

  _updatePropsSpecified(ctx: RendererContext, name: string, value: unknown): void {
    this._iterate('all', (entry) => {
      const isMoreSpecific =
        !ctx || (!isSame(entry.ctx, ctx) && RendererInfoBase._compareCtx(ctx, entry.ctx));
      if (isMoreSpecific) {
        entry.paras[name] = value;
      }
    });
  }

  /** For data points that belong to the context and to that of another entry. */
  _mergeAndAddSeriesProps(ctx: RendererContext, name: string, value: unknown): void {
    const { _compareCtx, _contextLength } = RendererInfoBase;
    this._iterate('specified', ({ ctx: other, paras }) => {
      const areApart =
        !_compareCtx(ctx, other) && !_compareCtx(other, ctx) && Utils.hasCommonKeyValue(ctx, other);
      if (!areApart) {
        return;
      }
      const merged = { ...Utils.clone(other), ...(ctx as object) };
      const length = _contextLength(merged);
      const isLonger = length > _contextLength(ctx) && length > _contextLength(other);
      if (isLonger && !this._parameters.some((entry) => isSame(entry.ctx, merged))) {
        this._parameters.push({ ctx: merged, paras: { ...Utils.clone(paras), [name]: value } });
      }
    });
  }

  /** Whether settings for all data points need the renderer. Fonts do not. */
  _renderGeneral(paras: Parameters): boolean {
    const others = Object.entries(paras).filter(([name]) => !fontFields.isFont(name));
    return this._renderSpecified(Object.fromEntries(others));
  }

  /** The same for some of them. */
  _renderSpecified(_paras: Parameters): boolean {
    return false;
  }

  /** Whether the settings say nothing of the key. */
  _ignoreKey(_key: string, _paras: Parameters, _properties: Parameters): boolean {
    return false;
  }

  private _startValue(ctx: RendererContext, name: string): unknown {
    let value: unknown;
    for (const entry of this._parameters) {
      if (isSame(entry.ctx, ctx)) {
        return entry.paras[name];
      }
      value = entry.ctx ? value : entry.paras[name];
    }
    return value;
  }
}
export default RendererInfoBase;

function isSame(a: RendererContext, b: RendererContext): boolean {
  return a && b ? Utils.deepEqual(a, b) : !a && !b;
}

/** A saved chart comes from outside. */
function entriesOf({ parameters }: SavedRendererInfo): ParameterEntry[] {
  return (Array.isArray(parameters) ? parameters : [])
    .filter((entry) => isRecord(entry?.paras))
    .map(({ ctx, paras }) => ({
      ctx: isRecord(ctx) ? Utils.clone(ctx) : undefined,
      paras: Object.fromEntries(Object.entries(paras).filter(([name]) => !isForbiddenName(name))),
    }));
}

import isPlainObject from '../../../base/util/isPlainObject.ts';
import DataContextUtils from '../common/util/DataContextUtils.ts';
import conditions, { type ContextPredicate } from './conditions.ts';
import type { ChartDataset } from './datasetTypes.ts';
import type ModelDataPoint from './ModelDataPoint.ts';
import type { DataContext, DataPoints } from './types.ts';

export type { ContextPredicate };

/** Selectors come from manifests, so any value may arrive as one. */
export type Selector = unknown;

/** A data model, or the part of it that a view keeps. */
export interface SelectableData {
  _dataPoints?: DataPoints | null;
  _rawData?: ChartDataset | null;
}

const NOTHING: ContextPredicate = () => false;

/**
 * Finds data points by their contexts. A selector is a function, a record of conditions by field id, a
 * list of alternatives, or a record with "or", "and" or "not". Anything else selects nothing.
 */
export class DataSelector {
  /** The selector of all data points. */
  static readonly ALL = '*';

  readonly _selector: Selector;
  private _expr: ContextPredicate | undefined = undefined;
  private _model: SelectableData | undefined = undefined;

  /** Compiles a selector; who asks often keeps the predicate. */
  static _createExpr(selector: Selector): ContextPredicate {
    return compile(selector);
  }

  static matchCondition(context: DataContext, selector: Selector, addition?: DataContext): boolean {
    return compile(selector)(context, addition);
  }

  constructor(selector?: Selector) {
    this._selector = selector;
  }

  /** The selected points of the model, by default of the one used last, by ascending id. */
  getDataPoints(model?: SelectableData | null): ModelDataPoint[] {
    this._model = model ?? this._model;
    const selects = (this._expr ??= compile(this._selector));
    const measures = this._model?._rawData?._FlatTableD?.getMeasures();
    const { convertBigNumString } = DataContextUtils;

    return Object.values(this._model?._dataPoints ?? {}).filter(
      (point) =>
        !point.ignore &&
        selects(
          convertBigNumString(measures, point.context()),
          convertBigNumString(measures, point.additionCtx()),
        ),
    );
  }

  /** Joins two selectors with "or" or "and"; null for any other operator. */
  merge(other: DataSelector, operator = 'or'): DataSelector | null {
    const key = operator.toLowerCase();
    if (key !== 'or' && key !== 'and') {
      return null;
    }
    if (this._selector && other?._selector) {
      return new DataSelector({ [key]: [this._selector, other._selector] });
    }
    return this._selector ? this : other;
  }
}

function compile(selector: Selector): ContextPredicate {
  if (selector === DataSelector.ALL) {
    return () => true;
  }
  if (typeof selector === 'function') {
    return (context, addition) => {
      const answer: unknown = selector(context, addition);
      return Boolean(answer) && String(answer).toLowerCase() !== 'false';
    };
  }
  if (Array.isArray(selector)) {
    return anyOf(selector.map(compile));
  }
  if (!isPlainObject(selector)) {
    return NOTHING;
  }
  if (selector.or) {
    return anyOf([selector.or].flat().map(compile));
  }
  if (selector.and) {
    return allOf([selector.and].flat().map(compile));
  }
  if (selector.not) {
    const operands = [selector.not].flat().map(compile);
    const matches = anyOf(operands);
    return operands.length > 0 ? (context, addition) => !matches(context, addition) : NOTHING;
  }
  return allOf(
    [...fieldsOf(selector)].flatMap(([field, condition]) => conditions(field, condition)),
  );
}

/** The name of one measure stands for the points that carry that measure. */
function fieldsOf(selector: Record<string, unknown>): Map<string, unknown> {
  const fields = new Map(Object.entries(selector));
  const measure = selector.measureNames ?? selector.MeasureNamesDimension;

  fields.delete('MeasureNamesDimension');
  if (typeof measure === 'string' && !fields.has(measure)) {
    fields.delete('measureNames');
    fields.set(measure, '*');
  } else if (measure !== undefined) {
    fields.set('measureNames', measure);
  }
  return fields;
}

function anyOf(predicates: readonly ContextPredicate[]): ContextPredicate {
  return (context, addition) => predicates.some((holds) => holds(context, addition));
}

function allOf(predicates: readonly ContextPredicate[]): ContextPredicate {
  return predicates.length === 0
    ? NOTHING
    : (context, addition) => predicates.every((holds) => holds(context, addition));
}

export default DataSelector;

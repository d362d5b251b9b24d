import type {
  DataContext,
  DimensionValue,
  FieldMetadata,
  PlainValue,
} from '../../../framework/chartmodel/types.ts';
import ArrayUtils from '../../../framework/common/util/ArrayUtils.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';

/** Compares the contexts of data points with members, rows and rules, and gives them a text. */

type Maybe<T> = T | null | undefined;
type Fields = readonly FieldMetadata[];
type Values = readonly unknown[];

export interface AxisTable {
  _fields?: readonly Maybe<FieldMetadata>[];
  _data?: readonly { val?: Values }[];
}

/** Parameters for the points that a context designates; without a context, for all. */
export interface ContextInfo<Paras = Record<string, unknown>> {
  ctx?: DataContext | readonly Maybe<DataContext>[] | null;
  paras?: Paras;
}

const ContextUtil = {
  /** Whether the first context designates the point of the second, which may have further keys. */
  equalCtx(a: Maybe<DataContext>, b: Maybe<DataContext>): boolean {
    return Boolean(a && b && Object.keys(a).every((key) => a[key] === b[key]));
  },

  /** Whether one of the contexts designates the point; a missing one among them designates all. */
  match(contexts: ContextInfo['ctx'], context: DataContext): boolean {
    return (
      Boolean(contexts) &&
      [contexts].flat().some((own) => !own || ContextUtil.equalCtx(own, context))
    );
  },

  /** Only a match with more keys replaces an earlier one; an entry without a context replaces any. */
  getContextInfo<Paras>(
    context: DataContext,
    infos: Maybe<ContextInfo<Paras> | readonly ContextInfo<Paras>[]>,
  ): Paras | undefined {
    let selected: Paras | undefined;
    let best = -1;

    for (const { ctx, paras } of [infos ?? []].flat()) {
      if (!ctx) {
        selected = paras;
      } else if (Object.keys(ctx).length > best && ContextUtil.match(ctx, context)) {
        selected = paras;
        best = Object.keys(ctx).length;
      }
    }
    return selected;
  },

  /** Whether the context designates this entry of a colour scale's domain. */
  equalCtxExtend(
    context: Maybe<DataContext>,
    tuple: readonly DimensionValue[],
    fields: Fields,
  ): boolean {
    if (!ContextUtil.enableObjectContext(context)) {
      return ContextUtil.equalCtxWithColorDomain(tuple, context, fields);
    }
    return (
      Boolean(fields?.length && fields.length === tuple?.length) &&
      fields.every(({ id, type }, index) => {
        const value = ContextUtil.getContextValue(tuple[index]) ?? null;
        return type === 'Dimension' && value !== null && context![id] === value;
      })
    );
  },

  /** Whether the context has every member of the tuple; its other keys do not matter. */
  equalCtxWithColorDomain(tuple: Values, context: Maybe<DataContext>, fields: Fields): boolean {
    return (
      Object.keys(context ?? {}).filter((key) => holds(context!, key, tuple, fields)).length ===
      tuple.length
    );
  },

  /** Whether every key of the context is a field with the same value; other fields do not matter. */
  equalCtxWithoutDisplayName(context: DataContext, values: Values, fields: Fields): boolean {
    return Object.keys(context).every((key) => holds(context, key, values, fields));
  },

  /** Whether a member of the context has a display text or a parsed time beside it. */
  enableObjectContext(context: Maybe<DataContext>): boolean {
    const suffixes = [
      DataUtils.DIMENSION_DISPLAYNAME_SUFFIX,
      DataUtils.DIMENSION_PARSED_VALUE_SUFFIX,
    ];
    return Object.keys(context ?? {}).some((key) =>
      suffixes.some((suffix) => Object.hasOwn(context!, key + suffix)),
    );
  },

  /** The display texts of the fields, or without any all values, joined by "/". */
  getDisplayValueOfContext(context: Maybe<DataContext>, fields: Maybe<Fields>): unknown {
    if (!context || !ContextUtil.enableObjectContext(context)) {
      return ContextUtil.getContextRawValue(context);
    }
    const values = (fields ?? []).map(({ id }) =>
      [ContextUtil.getContextDisplayKey(id), id].find((key) => Object.hasOwn(context, key)),
    );
    return join(
      values
        .map((key) => (key === undefined ? null : context[key]))
        .filter((value) => (value ?? null) !== null),
    );
  },

  getContextRawValue(context: Maybe<DataContext>): unknown {
    const { [Constants.BINDING.CONTEXT_ID_NAME]: _id, ...values } = context ?? {};
    return join(Object.values(values));
  },

  getContextDisplayKey(id: string): string {
    return id + DataUtils.DIMENSION_DISPLAYNAME_SUFFIX;
  },

  getContextDisplayNames(fields: Maybe<Fields>): string[] {
    return (fields ?? [])
      .filter((field) => field?.id && field.type === 'Dimension')
      .map(({ id }) => ContextUtil.getContextDisplayKey(id));
  },

  getContextValue(value: DimensionValue | undefined): PlainValue | undefined {
    return DataUtils.getDimensionValue(value);
  },

  getUniqueFieldName(field: Maybe<FieldMetadata>): string | undefined {
    return field?.id;
  },

  /** A copy without these keys. The list is consumed: a key that drops an entry is taken out of it. */
  filterDimensionContext(
    dropped: Maybe<string[]>,
    context: Maybe<DataContext>,
  ): DataContext | null {
    if (!dropped?.length || ContextUtil.isEmptyObj(context)) {
      return null;
    }
    return Object.fromEntries(
      Object.entries(context!).filter(
        ([key]) => !dropped.includes(key) || !dropped.splice(dropped.indexOf(key), 1),
      ),
    );
  },

  /** The first row whose fields, in their order, are exactly the context's keys and read the same. */
  getHighlightContextIndexOfAxes(table: Maybe<AxisTable>, context: Maybe<DataContext>): number {
    const target = ContextUtil.getDimensionKeyAndValueString(context);
    if (target === null || !table?._data) {
      return -1;
    }
    return table._data.findIndex(
      (_row, index) =>
        ContextUtil.getDimensionKeyAndValueString(
          ContextUtil.getDimensionKeyAndValueStringFromAxes(table, index),
        ) === target,
    );
  },

  /** Such as "Country=DE&Year=2020". */
  getDimensionKeyAndValueString(map: unknown): string | null {
    const entries = typeof map === 'object' && map ? Object.entries(map) : [];
    return entries.map(([key, value]) => `${key}=${value}`).join('&') || null;
  },

  /** One row of the table by the names of its fields. */
  getDimensionKeyAndValueStringFromAxes(table: Maybe<AxisTable>, row: number): DataContext | null {
    const values = table?._data?.[row]?.val;
    return values ? byName(table._fields?.map(ContextUtil.getUniqueFieldName) ?? [], values) : null;
  },

  /** The row that follows the header with these names, by name; only the first such header counts. */
  getContextObjByFieldsArray(
    tables: Maybe<readonly Maybe<readonly Maybe<Values>[]>[]>,
    names: Maybe<readonly string[]>,
  ): DataContext | null {
    if (!tables || !names?.length || tables.length < names.length) {
      return null;
    }
    const isHeader = (row: Maybe<Values>) => ContextUtil.isEqualArray(row, names);

    for (const table of tables) {
      if (!table?.length) {
        return null;
      }
      const end = table.findIndex((row) => row?.length !== names.length);
      const rows = end < 0 ? table : table.slice(0, end);
      const header = rows.findIndex(isHeader);

      if (header >= 0) {
        const row = rows.slice(header).find((other) => !isHeader(other));
        return row ? byName(names, row) : null;
      }
    }
    return null;
  },

  /** Two empty lists are not equal. */
  isEqualArray(a: Maybe<Values>, b: Maybe<Values>): boolean {
    return Boolean(a?.length) && ArrayUtils.equal(a, b);
  },

  isEmptyObj(map: Maybe<object>): boolean {
    return Object.keys(map ?? {}).length === 0;
  },
};

function holds(context: DataContext, key: string, values: Values, fields: Fields): boolean {
  const index = fields.findIndex(({ id }) => id === key);
  return index >= 0 && context[key] === values[index];
}

/** A leading value that counts as false gives way to the next one; a lone value keeps its type. */
function join(values: Values): unknown {
  return values.reduce((text, value) => (text ? `${text}/${value}` : value), null) ?? null;
}

function byName(names: readonly Maybe<string>[], values: Values): DataContext | null {
  const entries = names.flatMap((name, index) => (name ? [[name, values[index]]] : []));
  return entries.length > 0 ? Object.fromEntries(entries) : null;
}

export default ContextUtil;

import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type MultiAxesDataAdapter from '../MultiAxesDataAdapter.ts';
import type { SelectionContext, SelectionPath } from '../types.ts';
import buildSelectionMaps, { type ItemRecord, type SelectionMaps } from './SelectionMaps.ts';

/**
 * Translates a selection between the drawn data points, the objects of the public interface, which name
 * members and values, and the contexts by which data points are found.
 */

export interface SelectionObject {
  data?: Record<string, unknown>;
  ctx?: SelectionPath[];
  /** The additional data of each value. */
  info?: unknown[];
}

export interface ContextItem {
  ctx: SelectionContext;
  /** A value, a list of values, or a range with `min` and `max`; any value matches without it. */
  val?: unknown;
}

/** Every combination of these is meant. */
interface ContextPattern {
  mg: number[];
  mi: number[];
  dii_a1: (number | null)[];
  dii_a2: (number | null)[];
  val?: unknown;
}

/** What is bound to a data point; a mark that shows several values has lists of them. */
interface Datum {
  ctx?: SelectionContext | (SelectionContext | null)[] | null;
  val?: unknown;
  value?: unknown;
  info?: { additionalData?: unknown } | ({ additionalData?: unknown } | null)[] | null;
  /** Of a total, what its values have in common. */
  totalOf?: SelectionPath;
}

const mapsOf = new WeakMap<MultiAxesDataAdapter, SelectionMaps>();

const RuntimeSelectionDataHandler = {
  /** Reuse spares the work while an adapter's data is known not to have changed. */
  buildMaps(adapter: MultiAxesDataAdapter, reuse?: boolean): SelectionMaps {
    const maps = (reuse && mapsOf.get(adapter)) || buildSelectionMaps(adapter);
    mapsOf.set(adapter, maps);
    return maps;
  },

  /** What the data points stand for. */
  getSelectedObjArray(
    adapter: MultiAxesDataAdapter,
    elements: readonly Node[],
    withContexts?: boolean,
    withInfo?: boolean,
  ): SelectionObject[] {
    RuntimeSelectionDataHandler.buildMaps(adapter);
    const items = RuntimeSelectionDataHandler.buildCtxItems(elements);
    const infos = withInfo ? RuntimeSelectionDataHandler.buildInfoArray(elements) : [];
    const records = RuntimeSelectionDataHandler.objArrayToFinalArray(
      RuntimeSelectionDataHandler.ctxArrayToObjArray(adapter, items),
    );

    return records.map((data, position) => ({
      data,
      ...(withContexts && { ctx: items[position].map(({ ctx }) => ({ ...ctx.path })) }),
      ...(withInfo && { info: infos[position] }),
    }));
  },

  /** For each object the contexts of its data points. An empty list deselects everything. */
  setSelectedObjArray(
    adapter: MultiAxesDataAdapter,
    selection: readonly SelectionObject[] | null | undefined,
    reuse?: boolean,
  ): ContextItem[][] | undefined {
    RuntimeSelectionDataHandler.buildMaps(adapter, reuse);

    if (!selection?.length) {
      return selection ? [] : undefined;
    }
    if (selection[0].ctx) {
      return selection.map(({ ctx }) => (ctx ?? []).map((path) => ({ ctx: { path } })));
    }
    const records = selection.flatMap(({ data }) => (data ? [data] : []));
    if (records.length === 0) {
      return undefined;
    }
    return records.length === 1 && Object.keys(records[0]).length === 0
      ? []
      : RuntimeSelectionDataHandler.objArrayToCtxArray(adapter, records);
  },

  buildCtxItems(elements: readonly Node[]): ContextItem[][] {
    return elements.map((element) => dataOf(element).flatMap(itemsOf));
  },

  buildInfoArray(elements: readonly Node[]): unknown[][] {
    return elements.map((element) =>
      dataOf(element).flatMap(({ info }) =>
        Array.isArray(info)
          ? info.flatMap((entry) => (entry ? [ObjectUtils.clone(entry.additionalData)] : []))
          : [info?.additionalData],
      ),
    );
  },

  ctxArrayToObjArray(
    adapter: MultiAxesDataAdapter,
    items: readonly ContextItem[][],
  ): ItemRecord[][] {
    const { groups, measures, axes } = RuntimeSelectionDataHandler.buildMaps(adapter, true);

    return items.map((list) =>
      list.map(({ ctx: { path }, val }) => ({
        ...axes[0][path.dii_a1!],
        ...axes[1][path.dii_a2!],
        ...groups[path.mg!],
        ...measures[path.mg!]?.[path.mi!],
        __value__: val,
      })),
    );
  },

  /** The members that the items share, and under the name of each measure its value, or all of them. */
  objArrayToFinalArray(items: readonly ItemRecord[][]): Record<string, unknown>[] {
    return items.map((list) => {
      const { Measure, measureValuesGroup, __value__, ...members } = list[0] ?? {};
      const shared = Object.entries(members).filter(([name, member]) =>
        list.every((item) => item[name] === member),
      );
      const values = new Map<string, Set<unknown>>();

      for (const item of list.filter((one) => 'Measure' in one)) {
        const name = String(item.Measure);
        values.set(name, (values.get(name) ?? new Set()).add(item.__value__));
      }
      const measures = Array.from(values, ([name, [first, ...others]]) => [
        name,
        others.length > 0 ? [first, ...others] : first,
      ]);
      return Object.fromEntries([...shared, ...measures]);
    });
  },

  objArrayToCtxArray(
    adapter: MultiAxesDataAdapter,
    records: readonly Record<string, unknown>[],
  ): ContextItem[][] {
    return RuntimeSelectionDataHandler.finalArrayToObjArray(adapter, records).map((items) =>
      RuntimeSelectionDataHandler.oneObjItemToCtxArray(adapter, items),
    );
  },

  /**
   * One item for each named measure and each combination of wanted members, which may be lists. Names
   * that the chart does not have are ignored, but a record without any other means nothing.
   */
  finalArrayToObjArray(
    adapter: MultiAxesDataAdapter,
    records: readonly Record<string, unknown>[],
  ): ItemRecord[][] {
    const { measures, axes } = RuntimeSelectionDataHandler.buildMaps(adapter, true);
    const dimensions = new Set(axes.flatMap((members) => Object.keys(members.find(Boolean) ?? {})));

    return records.map((record) => {
      const wanted = Object.entries(record);
      const members = wanted.filter(([name]) => dimensions.has(name));
      const values = wanted.flatMap(([name, value]) =>
        dimensions.has(name) ? [] : measureItems(measures, name, value),
      );

      if (members.length + values.length === 0) {
        return [];
      }
      return combine(members).flatMap((item) =>
        values.length > 0 ? values.map((value) => ({ ...item, ...value })) : [item],
      );
    });
  },

  oneObjItemToCtxArray(
    adapter: MultiAxesDataAdapter,
    items: ItemRecord | readonly ItemRecord[],
  ): ContextItem[] {
    const { groups, measures, axes } = RuntimeSelectionDataHandler.buildMaps(adapter, true);

    return [items].flat().flatMap((item: ItemRecord) => {
      const mg = positions(
        groups,
        ({ measureValuesGroup }) =>
          (item.measureValuesGroup ?? measureValuesGroup) === measureValuesGroup,
      );
      const mi = mg.flatMap((group) =>
        positions(measures[group], ({ Measure }) => (item.Measure ?? Measure) === Measure),
      );
      const [first, second] = axes.map((members) => matchingMembers(members, item));
      return RuntimeSelectionDataHandler.buildCtxArray({
        mg,
        mi: [...new Set(mi)],
        dii_a1: first,
        dii_a2: second,
        val: item.__value__,
      });
    });
  },

  buildCtxArray({ mg, mi, dii_a1, dii_a2, val }: ContextPattern): ContextItem[] {
    return mg.flatMap((group) =>
      mi.flatMap((measure) =>
        dii_a1.flatMap((first) =>
          dii_a2.map((second) => ({
            ctx: { path: { mg: group, mi: measure, dii_a1: first, dii_a2: second } },
            val,
          })),
        ),
      ),
    );
  },
};

/** A mark can sum up several data points. */
function dataOf(element: Node): Datum[] {
  return [DataGraphics.getContext<Datum | Datum[]>(element) ?? {}].flat();
}

function itemsOf({ ctx, val, value, totalOf }: Datum): ContextItem[] {
  if (totalOf) {
    return [{ ctx: { path: { ...totalOf } }, val }];
  }
  if (Array.isArray(ctx)) {
    return ctx.flatMap((context, position) =>
      context
        ? { ctx: ObjectUtils.clone(context), val: (val as unknown[] | undefined)?.[position] }
        : [],
    );
  }
  const isPlain = value !== undefined && typeof value !== 'object';
  return ctx ? [{ ctx: ObjectUtils.clone(ctx), val: isPlain ? value : val }] : [];
}

function measureItems(measures: ItemRecord[][], name: string, value: unknown): ItemRecord[] {
  return measures.flatMap((group, index) =>
    group
      .filter(({ Measure }) => String(Measure) === name)
      .map(({ Measure }) => ({ Measure, measureValuesGroup: index + 1, __value__: value })),
  );
}

/** A record for every combination of one value from each of the lists. */
function combine(members: readonly (readonly [string, unknown])[]): ItemRecord[] {
  return members.reduce<ItemRecord[]>(
    (items, [name, value]) =>
      items.flatMap((item) => [value].flat().map((member) => ({ ...item, [name]: member }))),
    [{}],
  );
}

/** Null, which stands for all, where the item names no dimension of the axis. */
function matchingMembers(members: readonly ItemRecord[], item: ItemRecord): (number | null)[] {
  const named = Object.keys(members.find(Boolean) ?? {}).filter(
    (name) => Object.hasOwn(item, name) && item[name] !== undefined,
  );
  return named.length > 0
    ? positions(members, (member) => named.every((name) => member[name] === item[name]))
    : [null];
}

function positions(records: readonly ItemRecord[], test: (record: ItemRecord) => boolean) {
  return records.flatMap((record, position) => (test(record) ? position : []));
}

export default RuntimeSelectionDataHandler;

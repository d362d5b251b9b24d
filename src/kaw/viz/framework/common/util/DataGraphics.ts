/** The slots under which chart data is attached to drawn nodes. A setter replaces what was there. */

/** What a data point, label or legend item stands for: field ids to values. */
export type DataContext = Record<string, unknown>;

/** A key with its value, or several keys with as many values. */
export type ContextPair = readonly [key: string | readonly string[], value: unknown];

interface Slots {
  __data__?: unknown;
  __extra_data__?: unknown;
  __graphic_info__?: unknown;
  __addition_data__?: unknown;
  __customization_info__?: unknown;
}

const DataGraphics = {
  /** Stores and answers the context; a list of pairs is turned into a record first. */
  setContext<T>(node: Node, context: T): T extends readonly unknown[] ? DataContext : T {
    const stored = Array.isArray(context) ? DataGraphics.buildContext(context) : context;
    DataGraphics.setDatum(node, stored);
    return stored as T extends readonly unknown[] ? DataContext : T;
  },

  /** Stores a value of any kind, as it is, in the slot of the context. */
  setDatum: setter('__data__'),
  getContext: getter('__data__'),

  setData: setter('__extra_data__'),
  getData: getter('__extra_data__'),

  setGraphicInfo: setter('__graphic_info__'),
  getGraphicInfo: getter('__graphic_info__'),

  setAdditionCtx: setter('__addition_data__'),
  getAdditionCtx: getter('__addition_data__'),

  setCustomizationInfo: setter('__customization_info__'),
  getCustomizationInfo: getter('__customization_info__'),

  buildContext(pairs: readonly ContextPair[]): DataContext {
    return Object.fromEntries(
      pairs.flatMap(([key, value]) =>
        typeof key === 'string'
          ? [[key, value]]
          : key.map((name, index) => [name, (value as unknown[] | undefined)?.[index]]),
      ),
    );
  },
};

function setter(slot: keyof Slots) {
  return <T>(node: Node, value: T): T => ((node as Slots)[slot] = value);
}

function getter(slot: keyof Slots) {
  return <T = Record<string, unknown>>(node: Node | null | undefined) =>
    (node as Slots | null | undefined)?.[slot] as T | undefined;
}

export default DataGraphics;

import LangManager from '../managers/LangManager.ts';

interface Named {
  name(): string;
  name(text: string): unknown;
}

const TEXTS: Readonly<Record<string, string>> = {
  default: 'VIZ_COMMON_TOTAL_OF',
  sum: 'VIZ_COMMON_SUM_OF',
  min: 'VIZ_COMMON_MIN_OF',
  max: 'VIZ_COMMON_MAX_OF',
  count: 'VIZ_COMMON_COUNT_OF',
  average: 'VIZ_COMMON_AVERAGE_OF',
};

/** How the rows of a table are summed up, and the names of such subtotals. */
const SubtotalItemType = {
  /** What the ids of all actions contain that add a subtotal. */
  action: 'addSubTotal',
  TOTAL: 'default',
  SUM: 'sum',
  MIN: 'min',
  MAX: 'max',
  COUNT: 'count',
  AVG: 'average',

  getAggregationType: (actionId: string): string | null =>
    Object.keys(TEXTS).find((type) => actionId.includes(type)) ?? null,

  /** What stands before the name of a dimension. */
  getSubTotalsAggregationDisplayType: (type: string | null | undefined): string =>
    type && Object.hasOwn(TEXTS, type) ? LangManager.get(TEXTS[type]) : ' ',

  /** Takes the leading words of subtotals off the names of the objects. */
  sanitizeAnalysisObjects<Objects extends readonly Named[]>(objects: Objects): Objects {
    const words = Object.keys(TEXTS).map(SubtotalItemType.getSubTotalsAggregationDisplayType);
    for (const object of objects) {
      const word = words.find((text) => text && object.name().startsWith(`${text} `));
      if (word) {
        SubtotalItemType.removeSubtotalItemTokenFromName(word, object);
      }
    }
    return objects;
  },

  removeSubtotalItemTokenFromName(text: string, object: Named): void {
    object.name(object.name().slice(text.length + 1));
  },
};

export default SubtotalItemType;

import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import RuntimeSelectionDataHandler, {
  type ContextItem,
} from '../../data/handler/RuntimeSelectionDataHandler.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { SelectionContext, SelectionPath } from '../../data/types.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';
import Constants from '../../util/Constants.ts';

/** Finds the data points that a selection or a rule means, and the rule that colours a data point. */

/** Colours the data points that fit one of its conditions: names of members and values by their fields. */
export interface FormatRule {
  condition?: Record<string, unknown>[] | null;
  color: string;
}

/** What a data point is bound to. One that shows several values has lists of them. */
export interface PointDatum {
  ctx?: SelectionContext | (SelectionContext | null)[] | null;
  val?: unknown;
  /** The value as it was before the plot made a share of it. */
  value?: unknown;
  /** The only value of the lists that counts. */
  ctxIndex?: number | null;
  /** It sums up others, so no condition on the data means it. */
  totalOf?: SelectionPath;
}

type Context = { path?: SelectionPath } | null | undefined;
type Rules = readonly FormatRule[] | null | undefined;

const PARTS = ['dii_a1', 'dii_a2', 'mg', 'mi'] as const;

const selectionUtil = {
  /** A part that is not set matches any. */
  ctxEqual(a: SelectionPath | null | undefined, b: SelectionPath | null | undefined): boolean {
    if (!a || !b) {
      return !a && !b;
    }
    return PARTS.every(
      (part) => a[part] === b[part] || !TypeUtils.isExist(a[part]) || !TypeUtils.isExist(b[part]),
    );
  },

  /** Whether each measure that the checks name, with each condition on it, has been met. */
  matchAllToCheckValues(matched: readonly number[], checks: readonly ContextItem[]): boolean {
    const isSame = (a: ContextItem, b: ContextItem) =>
      a.ctx.path.mg === b.ctx.path.mg && a.ctx.path.mi === b.ctx.path.mi && isEqual(a.val, b.val);
    const distinct = checks.filter(
      (check, index) => checks.findIndex((other) => isSame(check, other)) === index,
    );
    return matched.length > 0 && matched.length === distinct.length;
  },

  /** Whether the checks, which one condition was turned into, mean the data point. */
  itemMatch(datum: unknown, checks: readonly ContextItem[]): boolean {
    return [datum].flat().some((record) => record && matches(record as PointDatum, checks));
  },

  addSelected<T>(list: T[], node: T): void {
    if (!list.includes(node)) {
      list.push(node);
    }
  },

  /** In the order of the document. */
  getDOMElementsFromCtxArray(
    root: NodeSelection,
    conditions: readonly (readonly ContextItem[])[],
  ): Element[] {
    return root
      .selectAll(`.${Constants.CSS.CLASS.DATAPOINT}`)
      .nodes()
      .filter((node) => {
        const datum = DataGraphics.getContext(node);
        return conditions.some((checks) => selectionUtil.itemMatch(datum, checks));
      });
  },

  /** The rule that colours a data point: the last one that means it. */
  getSemanticFormat(rules: Rules, data: MultiAxesDataAdapter, datum: unknown): FormatRule | null {
    return selectionUtil.prepareRules(rules, data)(datum);
  },

  /** The same for many data points, whose rules are looked up in the data only once. */
  prepareRules(rules: Rules, data: MultiAxesDataAdapter): (datum: unknown) => FormatRule | null {
    const prepared = checksOf(rules, data).reverse();

    return (datum) =>
      prepared.find(({ conditions }) =>
        conditions.some((checks) => selectionUtil.itemMatch(datum, checks)),
      )?.rule ?? null;
  },

  /** Hands over each rule with its data points, in order: a later rule paints over an earlier one. */
  applyConditons(
    rules: Rules,
    root: NodeSelection,
    data: MultiAxesDataAdapter,
    apply: (nodes: Element[], rule: FormatRule) => void,
  ): void {
    for (const { rule, conditions } of checksOf(rules, data)) {
      if (conditions.length > 0) {
        apply(selectionUtil.getDOMElementsFromCtxArray(root, conditions), rule);
      }
    }
  },
};

function checksOf(rules: Rules, data: MultiAxesDataAdapter) {
  return (rules ?? []).map((rule, index) => {
    const conditions = (rule.condition ?? []).map((condition) => ({ data: condition }));
    const checks = RuntimeSelectionDataHandler.setSelectedObjArray(data, conditions, index > 0);
    return { rule, conditions: checks ?? [] };
  });
}

function matches(datum: PointDatum, checks: readonly ContextItem[]): boolean {
  const { ctx, val, value, ctxIndex, totalOf } = datum;

  if (totalOf) {
    return false;
  }
  if (!Array.isArray(ctx)) {
    const own = TypeUtils.isExist(value) && typeof value !== 'object' ? value : val;
    return checks.some((check) => passes(ctx, own, check));
  }
  const values = [val].flat();
  if (TypeUtils.isExist(ctxIndex)) {
    return checks.some((check) => passes(ctx[ctxIndex], values[ctxIndex], check));
  }

  const isMet = (check: ContextItem) =>
    ctx.some((context, index) => context && passes(context, values[index], check));
  const met = checks.flatMap((check, index) => (isMet(check) ? index : []));
  const isMeant = (context: Context, index: number) =>
    !context || checks.some((check) => passes(context, values[index], check));

  return selectionUtil.matchAllToCheckValues(met, checks) || (met.length > 0 && ctx.every(isMeant));
}

function passes(context: Context, value: unknown, { ctx, val }: ContextItem): boolean {
  if (!selectionUtil.ctxEqual(context?.path, ctx.path)) {
    return false;
  }
  if (val === undefined) {
    return true;
  }
  if (Array.isArray(val)) {
    return val.some((one) => isEqual(one, value));
  }
  return TypeUtils.isPlainObject(val) ? isWithin(value, val) : isEqual(val, value);
}

/** Both ends belong to the range; a point without value lies in none. */
function isWithin(value: unknown, { min, max }: { min?: unknown; max?: unknown }): boolean {
  const [lowest, highest] = [min ?? -Infinity, max ?? Infinity].map(Number);
  const hasEnd = TypeUtils.isExist(min) || TypeUtils.isExist(max);

  return (
    hasEnd && TypeUtils.isNumeric(value) && Number(value) >= lowest && Number(value) <= highest
  );
}

/** Numbers and the texts of numbers are the same. */
function isEqual(a: unknown, b: unknown): boolean {
  return a === b || (TypeUtils.isNumeric(a) && TypeUtils.isNumeric(b) && Number(a) === Number(b));
}

export default selectionUtil;

import LangManager from '../../../framework/common/lang/LangManager.ts';
import type { FeedValueCell, LabelColumn, SelectionPath } from '../../data/types.ts';
import type { LegendLabel, LegendPath } from './types.ts';

const MEMBERS = ['dii_a1', 'dii_a2', 'dii_a3'] as const;

/** How members and measures become items. */
const legendLabels = {
  /** From the path of a member to that of all data points that have it. */
  toLegendContextPath({ aa, dii }: SelectionPath): LegendPath {
    const name = MEMBERS[aa ?? -1];
    return name ? { [name]: dii } : {};
  },

  /** An item for each combination; the last list changes first. */
  crossJoinLegendLabels(lists: readonly (readonly LegendLabel[])[], separator: string) {
    return lists.reduce((outer, inner) =>
      outer.flatMap((left) => inner.map((right) => join(left, right, separator))),
    ) as LegendLabel[];
  },

  /** What the item of a member or measure says. */
  legendLabelText({ val, info }: FeedValueCell): string {
    const custom = info?.customlabel as { type?: string; val?: unknown } | undefined;
    return textOf(custom?.type === 'string' ? custom.val : val);
  },

  textOf,

  /** One item for each measure. */
  ofMeasures({ rows }: LabelColumn): LegendLabel[] {
    return rows.map((row) => ({
      val: legendLabels.legendLabelText(row),
      ctx: { path: { mg: row.ctx.path.mg, mi: row.ctx.path.mi } },
      orignialVal: [textOf(row.val)],
    }));
  },
};

function join(left: LegendLabel, right: LegendLabel, separator: string): LegendLabel {
  return {
    val: `${left.val}${separator}${right.val}`,
    ctx: { path: { ...left.ctx.path, ...right.ctx.path } },
    orignialVal: [left, right].flatMap(({ orignialVal, val }) => orignialVal ?? [String(val)]),
  };
}

function textOf(value: unknown): string {
  return String(value ?? LangManager.get('IDS_ISNOVALUE'));
}

export default legendLabels;

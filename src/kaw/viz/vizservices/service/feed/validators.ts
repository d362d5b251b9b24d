/** The rules that the feeds of a chart have to keep, one validator for each. None changes the feeds. */
import FeedConst from '../../common/feed/FeedConst.ts';
import type { Feeds, Field } from '../../common/feed/types.ts';
import type { BindingDef } from '../../common/metadata/BindingDef.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';
import FeedUtils from './ServiceFeedUtils.ts';

export interface FeedProblem {
  /** How many fields the feed lacks, or has too many. */
  missing?: number;
  exceed?: number;
  /** Of a trellis feed: the other one, which would do as well. */
  associate?: string;
  /** Whether the measure names could fill the gap. */
  allowMND?: boolean;
  incorrect?: Field[];
}

export interface FeedValidationResult {
  valid: boolean;
  /** By the ids of the feeds that break a rule. */
  results?: { bindings: Record<string, FeedProblem> };
}

export type Validator = (defs: readonly BindingDef[], feeds: Feeds) => FeedValidationResult;

const MAX_AXES = 2;
const { ID_TRELLIS_ROW, ID_TRELLIS_COLUMN, ID_DATAFRAME } = FeedConst;
const { isMND, isTrellis, getFeedValues } = FeedUtils;

const validators = {
  /** A chart has at most two analysis axes, those that it still has to get included. */
  AAValidator(defs, feeds) {
    const hasMND = FeedUtils.hasMND(feeds);
    const axes = defs.filter(({ id, type, min, mndMode }) => {
      const values = getFeedValues(feeds, id);
      return values.length > 0
        ? id !== ID_DATAFRAME && usesAxis(values)
        : type === 'Dimension' && min > 0 && (mndMode === 'none' || hasMND);
    });
    return {
      valid: new Set(axes.map(({ id }) => (isTrellis(id) ? ID_TRELLIS_ROW : id))).size <= MAX_AXES,
    };
  },

  DuplicateValidator(defs, feeds) {
    return judge(defs, feeds, (_, values) =>
      blame(values.filter(({ id }, index) => values.findIndex((other) => other.id === id) < index)),
    );
  },

  TypeValidator(defs, feeds) {
    return judge(defs, feeds, (def, values) =>
      blame(values.filter((field) => !BindingDefUtils.support(def, field))),
    );
  },

  /** A field on a feed that the type lacks is too many as well, though no feed is blamed for it. */
  MaxValidator(defs, feeds) {
    const { valid, results } = judge(defs, feeds, ({ max }, values) => {
      const exceed = values.length - Number(values.some(isMND)) - max;
      return exceed > 0 ? { exceed } : undefined;
    });
    const known = defs.flatMap(({ id }) => getFeedValues(feeds, id));
    return { valid: valid && known.length === FeedUtils.countAnalyses(feeds), results };
  },

  /** Of the two trellis feeds, one needs a field. */
  MinValidator(defs, feeds) {
    const hasMND = FeedUtils.hasMND(feeds);
    const hasTrellis = defs.some(({ id }) => isTrellis(id) && getFeedValues(feeds, id).length > 0);

    return judge(defs, feeds, ({ id, type, min, mndMode }, { length }) => {
      const missing = (isTrellis(id) ? Number(!hasTrellis) : min) - length;
      const takesMND = mndMode === 'supportExclusively' ? length === 0 : mndMode !== 'none';
      if (missing <= 0) {
        return undefined;
      }
      return {
        missing,
        ...(isTrellis(id) && {
          associate: id === ID_TRELLIS_ROW ? ID_TRELLIS_COLUMN : ID_TRELLIS_ROW,
        }),
        ...(type === 'Dimension' && { allowMND: takesMND && !hasMND }),
      };
    });
  },

  /** The measure names stand once, on a feed that takes them, and only where there are measures. */
  MNDValidator(defs, feeds) {
    const dimensions = defs.filter(({ type }) => type === 'Dimension');
    const enumerable = defs.filter(({ mndEnumerable }) => mndEnumerable).map(({ id }) => id);
    const trellis = dimensions.filter(({ id }) => isTrellis(id));
    let isAllowed = enumerable.some((id) => getFeedValues(feeds, id).length > 0);

    return judge(dimensions, feeds, (def, values) => {
      const own = values.find(isMND);
      if (own && !isAllowed) {
        return { incorrect: [own] };
      }
      isAllowed &&= !own;

      // the trellis feeds are judged together, at the later one
      const joined = def === trellis.at(-1) ? trellis : [];
      const judged = isTrellis(def.id)
        ? joined.flatMap(({ id }) => getFeedValues(feeds, id))
        : values;
      const names = judged.find(isMND);
      const fits =
        def.mndMode !== 'none' &&
        (def.mndMode !== 'supportExclusively' || judged.length === 1) &&
        (names?.measureNames ?? []).every((id) => enumerable.includes(id));
      return names && !fits ? { incorrect: [names] } : undefined;
    });
  },
} satisfies Record<string, Validator>;

export default validators;

function usesAxis(values: readonly Field[]): boolean {
  return isMND(values[0]) ? values.length > 1 : values[0].type === 'Dimension';
}

function judge(
  defs: readonly BindingDef[],
  feeds: Feeds,
  findProblem: (def: BindingDef, values: readonly Field[]) => FeedProblem | undefined,
): FeedValidationResult {
  const problems = defs.flatMap((def) => {
    const problem = findProblem(def, getFeedValues(feeds, def.id));
    return problem ? [[def.id, problem] as const] : [];
  });
  return { valid: problems.length === 0, results: { bindings: Object.fromEntries(problems) } };
}

function blame(incorrect: Field[]): FeedProblem | undefined {
  return incorrect.length > 0 ? { incorrect } : undefined;
}

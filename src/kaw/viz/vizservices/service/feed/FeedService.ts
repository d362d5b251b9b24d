import type { Feeds, Field } from '../../common/feed/types.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';
import FeedUtils from './ServiceFeedUtils.ts';
import validators, { type FeedProblem, type FeedValidationResult } from './validators.ts';

/** `kaw.viz.vizservices.FeedService`: judges feeds against a chart type. */
const FeedService = {
  /** By all rules. What several find of one feed is joined in its entry. */
  validate(chartType: string, feeds: Feeds): Required<FeedValidationResult> {
    const defs = BindingDefUtils.all(chartType);
    const verdicts: FeedValidationResult[] = Object.values(validators).map((validate) =>
      validate(defs, feeds),
    );
    const bindings = new Map<string, FeedProblem>();

    for (const { results } of verdicts) {
      for (const [id, problem] of Object.entries(results?.bindings ?? {})) {
        const earlier = bindings.get(id);
        const incorrect = new Set([...(earlier?.incorrect ?? []), ...(problem.incorrect ?? [])]);
        bindings.set(id, {
          ...earlier,
          ...problem,
          ...(incorrect.size > 0 && { incorrect: [...incorrect] }),
        });
      }
    }
    return {
      valid: verdicts.every(({ valid }) => valid),
      results: { bindings: Object.fromEntries(bindings) },
    };
  },

  /** Whether the feeds keep all rules with that field appended, apart from still lacking some. */
  addable(chartType: string, feeds: Feeds, feedId: string, field: Field): boolean {
    const { MinValidator: _, ...rules } = validators;
    const defs = BindingDefUtils.all(chartType);
    const trial = [
      ...feeds.filter(({ id }) => id !== feedId),
      { id: feedId, values: [...FeedUtils.getFeedValues(feeds, feedId), field] },
    ];
    return Object.values(rules).every((validate) => validate(defs, trial).valid);
  },
};

export default FeedService;

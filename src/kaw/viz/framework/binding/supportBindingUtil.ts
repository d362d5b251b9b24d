/** For callers that still feed a chart with a map from feed id to fields. */

const ACCEPTING_TYPES = ['info/bar', 'info/column', 'info/bubble'];

const supportBindingUtil = {
  isAcceptBinding(chartType: string): boolean {
    return ACCEPTING_TYPES.includes(chartType);
  },

  transferFeedingToBinding<Fields>(
    feeding: Record<string, Fields>,
  ): Record<string, { bindingInfo: { fieldsName: Fields } }> {
    return Object.fromEntries(
      Object.entries(feeding).map(([feed, fieldsName]) => [feed, { bindingInfo: { fieldsName } }]),
    );
  },
};

export default supportBindingUtil;

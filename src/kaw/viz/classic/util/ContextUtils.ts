import StandardContexts from '../../framework/common/util/ContextUtils.ts';

/** The contexts of a whole dataset. The classic ones never name the measure. */
const ContextUtils = {
  ...StandardContexts,

  flatTableContext(...given: Parameters<typeof StandardContexts.flatTableContext>) {
    const [dataset, bindings] = given;
    return StandardContexts.flatTableContext(dataset, bindings);
  },
};

export default ContextUtils;

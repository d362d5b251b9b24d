import type { ScaleDefinition } from '../../framework/core/options.ts';

const CommonUtil = {
  /** One scale for each feed, where that first appears: the one that was given last. */
  extendScales(...lists: (readonly ScaleDefinition[] | null | undefined)[]): ScaleDefinition[] {
    const scales = lists.flatMap((list) => list ?? []);
    return [...new Map(scales.map((scale) => [scale.feed, scale])).values()];
  },
};

export default CommonUtil;

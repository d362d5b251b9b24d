import type { ScaleDefinition } from '../../../framework/core/options.ts';

const ScaleService = {
  /** Each new scale takes the place of the old one of its feed, in the old list, or is appended. */
  mergeScales(
    _chartType: string | undefined,
    old: ScaleDefinition[] | null | undefined,
    added: readonly ScaleDefinition[],
  ): ScaleDefinition[] {
    const scales = old ?? [];
    const feeds = scales.map(({ feed }) => feed);

    for (const scale of added) {
      const index = feeds.indexOf(scale.feed);
      scales[index < 0 ? scales.length : index] = scale;
    }
    return scales;
  },
};

export default ScaleService;

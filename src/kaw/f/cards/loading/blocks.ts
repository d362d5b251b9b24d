/** The elements that placeholders are built from. */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';

const SHIMMER = 'kawFCardLoadingShimmer';

/** More than any screen shows. */
const MAX_ITEMS = 100;

const blocks = {
  /** How many of so many items are drawn: a manifest may name a huge number to mean "all". */
  limit: (count: number) => Math.min(count, MAX_ITEMS),

  SHIMMER,

  /** Starts an element, which is open for attributes. */
  start(rm: RendererInterface, ...classes: string[]): RendererInterface {
    rm.openStart('div');
    for (const name of classes) {
      rm.class(name);
    }
    return rm;
  },

  /** An empty element that the theme animates. */
  shimmer(rm: RendererInterface, ...classes: string[]): void {
    blocks
      .start(rm, ...classes, SHIMMER)
      .openEnd()
      .close('div');
  },
};

export default blocks;

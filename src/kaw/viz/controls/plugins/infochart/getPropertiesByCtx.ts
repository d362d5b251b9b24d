import type { ParameterEntry, Parameters } from '../../chart/adapters/renderer/RendererInfoBase.ts';

/** What the engine says of an item that a renderer is to draw. */
export interface Item {
  ctx?: Record<string, unknown> | null;
}

/** The settings that hold for the item: of the fitting entries, those of the one that says most. */
function getPropertiesByCtx(
  { ctx: item }: Item,
  entries: ParameterEntry | readonly ParameterEntry[],
): Parameters | undefined {
  let best: { paras?: Parameters; length: number } = { length: -1 };

  for (const { ctx, paras } of [entries].flat() as readonly ParameterEntry[]) {
    if (!ctx) {
      // the last one for all items, unless another says more
      best = best.length < 0 ? { paras, length: -1 } : best;
      continue;
    }
    const length = Object.keys(ctx).length;
    const fits = ([ctx].flat() as Item['ctx'][]).some((one) => isMatch(one, item));
    best = fits && length > best.length ? { paras, length } : best;
  }
  return best.paras;
}

function isMatch(ctx: Item['ctx'], item: Item['ctx']): boolean {
  if (!item) {
    return false;
  }
  const names = Object.keys(ctx ?? {});
  return (
    ctx === null ||
    ctx === undefined ||
    (names.length > 0 &&
      names.every((name) => Object.hasOwn(item, name) && item[name] === ctx[name]))
  );
}

export default getPropertiesByCtx;

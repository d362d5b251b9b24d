type Context = Record<string, unknown> | null;

/** Settings for some slices, or for all. */
export interface ContextEntry {
  ctx?: Context | Context[];
  paras?: { color?: string | null };
}

/** The settings that hold for a slice: those of the entry that says most of it, or of a later one for all. */
function DonutGetPropertiesByCtx(
  { ctx: target }: { ctx?: Context },
  entries: ContextEntry | readonly ContextEntry[],
): ContextEntry['paras'] {
  let chosen: ContextEntry | undefined;
  let most = -1;

  for (const entry of [entries].flat() as ContextEntry[]) {
    const { ctx } = entry;
    if (ctx === undefined || ctx === null) {
      chosen = entry;
      continue;
    }
    const size = Object.keys(ctx).length;
    if (size > most && [ctx].flat().some((one) => isMatch(one, target))) {
      chosen = entry;
      most = size;
    }
  }
  return chosen?.paras;
}

function isMatch(context: Context, target: Context | undefined): boolean {
  const names = Object.keys(context ?? {});
  return (
    context === null ||
    (!!target && names.length > 0 && names.every((name) => context[name] === target[name]))
  );
}

export default DonutGetPropertiesByCtx;

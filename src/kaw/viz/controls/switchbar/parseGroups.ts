/*
 * Turns configured groups into those that the switch bar draws, in the order given; groups or
 * types that are no array count as empty.
 */
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import chartManifest from '../common/utils/chartManifest.ts';
import type { SwitchType } from './SwitchType.ts';

/** A group as it is configured. */
export interface GroupConfig {
  name: string;
  types: { id: string; icon?: string; whiteIcon?: string }[];
}

export interface SwitchGroup {
  caption: string;
  typeObjects: SwitchType[];
}

/** Types that no engine draws are left out, and so is what a type repeats. */
function parseGroups(groups: readonly GroupConfig[] | undefined): SwitchGroup[] {
  const seen = new Set<string>();
  const parsed: SwitchGroup[] = [];

  for (const { name, types } of Array.isArray(groups) ? groups : []) {
    const typeObjects: SwitchType[] = [];
    for (const { id, icon, whiteIcon } of Array.isArray(types) ? types : []) {
      // The set spans all groups: an id in the first and third group stays in the first only.
      const manifest = seen.has(id) ? undefined : chartManifest(id);
      if (manifest) {
        seen.add(id);
        // Configured pictures count only for ids that getVizTypeObject does not know.
        typeObjects.push(
          ChartTypeUtil.getVizTypeObject(id) ?? {
            id,
            caption: manifest.name ?? '',
            srcIcon: icon,
            srcWhiteIcon: whiteIcon,
          },
        );
      }
    }
    // Switcher reads its first type unchecked, so an empty group must not get through.
    if (typeObjects.length > 0) {
      parsed.push({ caption: name, typeObjects });
    }
  }
  return parsed;
}

export default parseGroups;

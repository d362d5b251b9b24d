import type { ValidationEntry } from '../../util/form/formTypes.ts';
import Utils from '../../util/Utils.ts';
import type { GroupSection, ObjectItem } from './sections.ts';

/** Or an escaped brace, which stays as it is. */
const QUANTIFIER = /\\\{|\{(\d+(?:,\d*)?)\}/g;

/** The groups as they are written, with their defaults: the controls and the app go by the same. */
function completeGroups(groups: GroupSection[] | null | undefined): GroupSection[] {
  return (groups ?? []).map((group) => ({
    ...group,
    visible: Utils.readVisibility(group.visible),
    items: (group.items ?? []).map((item) => completeItem(item, group)),
  }));
}

export default completeGroups;

function completeItem(item: ObjectItem, { labelWrapping }: GroupSection): ObjectItem {
  return {
    ...item,
    visible: Utils.readVisibility(item.visible),
    showColon: item.showColon ?? true,
    labelWrapping,
    validations: item.validations?.map(protectPattern),
  };
}

/** The braces of "[0-9]{5}" are no binding. */
function protectPattern(entry: ValidationEntry): ValidationEntry {
  return typeof entry.pattern === 'string' && !entry.pattern.startsWith('{')
    ? { ...entry, pattern: entry.pattern.replace(QUANTIFIER, escapeBraces) }
    : entry;
}

function escapeBraces(match: string, counts: string | undefined): string {
  return counts ? `\\{${counts}\\}` : match;
}

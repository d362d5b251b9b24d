export interface FilterResult<Entry> {
  items: Entry[];
  /** A group is visible if one of the items lies in it. */
  groups: { header: Entry; visible: boolean }[];
}

/** Sorts a list with group headers into the entries that match, and the groups. */
function groupMatches<Entry>(
  entries: Entry[],
  isHeader: (entry: Entry) => boolean,
  matches: (entry: Entry) => boolean,
): FilterResult<Entry> {
  const { items, groups }: FilterResult<Entry> = { items: [], groups: [] };
  for (const entry of entries) {
    if (isHeader(entry)) {
      groups.push({ header: entry, visible: false });
    } else if (matches(entry)) {
      items.push(entry);
      if (groups.length) {
        groups[groups.length - 1].visible = true;
      }
    }
  }
  return { items, groups };
}

export default groupMatches;

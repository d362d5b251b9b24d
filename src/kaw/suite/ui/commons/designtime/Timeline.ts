/** Tells adaptation tools what they may hide and reveal of a timeline. */
import type { ManagedObject } from '../../../../ui/base/ManagedObject.ts';
import getText from '../util/getText.ts';

/** By the end of the inner control's id. */
const TEXT_KEYS = {
  sortIcon: 'TIMELINE_SORT_BUTTON',
  filterIcon: 'TIMELINE_FILTER_BUTTON',
  searchField: 'TIMELINE_SEARCH_FIELD',
  headerBar: 'TIMELINE_HEADER_BAR',
};

/**
 * The functions called here stand further down; this works because function declarations are
 * hoisted, and would fail with constants.
 */
const description = {
  ...describe('TIMELINE_ACCESSIBILITY_TITLE', 'hideControl', 'unhideControl'),
  aggregations: {
    content: { ignore: true },
    customFilter: { ignore: true },
    filterList: { ignore: true },
    suggestionItems: { ignore: true },
    headerBar: handDown('sortIcon', 'filterIcon', 'searchField', 'headerBar'),
    searchField: handDown('searchField'),
    sortIcon: handDown('sortIcon'),
    filterIcon: handDown('filterIcon'),
  },
};

export default description;

/**
 * For an aggregation whose inner controls are to be hidden on their own, with the change kept at
 * the timeline.
 */
function handDown(...parts: (keyof typeof TEXT_KEYS)[]) {
  return {
    propagateRelevantContainer: true,
    propagateMetadata(control: ManagedObject) {
      // An id such as "t1-sortIcon" finds "sortIcon" and so the text TIMELINE_SORT_BUTTON. A
      // control that ends in none of the parts gets undefined, and no actions from here.
      const part = parts.find((name) => control.getId().endsWith(`-${name}`));
      const target = { changeOnRelevantContainer: true };
      return part && describe(TEXT_KEYS[part], 'hideToolbarItem', 'unhideToolbarItem', target);
    },
  };
}

function describe(textKey: string, remove: string, reveal: string, target = {}) {
  // A function, so that the text is fetched when a tool asks for it and not while the module
  // loads.
  const text = () => getText(textKey);
  return {
    name: { singular: text, plural: text },
    actions: {
      remove: { changeType: remove, ...target },
      reveal: { changeType: reveal, getLabel: text, ...target },
    },
  };
}

/** What an entry does as the header of a group. The timeline holds which groups are collapsed. */
import type { Icon } from '../../../../ui/core/Icon.ts';
import isDisplayed from '../../../../ui/dom/isDisplayed.ts';
import type { TimelineItem } from '../TimelineItem.ts';
import marks from '../timeline/marks.ts';
import getText from '../util/getText.ts';

/**
 * Describes and switches the group that an entry heads. The methods keep no state: getLabel and
 * getIcon ask the header whether its group is collapsed, and toggle changes the timeline's set of
 * collapsed groups. It does so before it touches the page, because label, arrow and bars are then
 * derived from the new state. The timeline's own expanding or collapsing is awaited, and its
 * layout comes last.
 */
const groupHeader = {
  getLabel(header: TimelineItem): string {
    const state = header._isGroupCollapsed()
      ? 'TIMELINE_ACCESSIBILITY_GROUP_COLLAPSE'
      : 'TIMELINE_ACCESSIBILITY_GROUP_EXPAND';
    return `${getText('TIMELINE_ACCESSIBILITY_GROUP_HEADER')}: ${header.getTitle()} ${getText(state)}`;
  },

  /** The arrow for the group's present state. */
  getIcon(header: TimelineItem): Icon {
    const timeline = header._getTimeline();
    const isLeftish = timeline?._isLeftAlignment() || timeline?._renderDblSided;
    // In a vertical entry the arrow of a collapsed group points right if leftish, else left; in a
    // horizontal one that of an expanded group points down if leftish, else up.
    const [collapsed, expanded] =
      header._orientation === 'H'
        ? ['right', isLeftish ? 'down' : 'up']
        : [isLeftish ? 'right' : 'left', 'down'];
    const direction = header._isGroupCollapsed() ? collapsed : expanded;
    return header._objects
      .getObject('GroupCollapseIcon')
      .setSrc(`kaw-icon://navigation-${direction}-arrow`);
  },

  async toggle(header: TimelineItem): Promise<void> {
    const timeline = header._getTimeline();
    const root = header.getDomRef();
    const key = header._groupID;
    if (!timeline || !root || key === undefined) {
      return;
    }
    const isVertical = header._orientation === 'V';
    // The deletion answers whether the group was collapsed, so one call both expands it and tells
    // the direction.
    const expands = timeline._collapsedGroups.delete(key);
    if (!expands) {
      timeline._collapsedGroups.add(key);
    }

    if (isVertical) {
      markBars(header, root, expands);
    }
    marks.show(
      isVertical
        ? marks.find(root, 'GroupHeaderBarWrapper')
        : document.getElementById(header.getId('line')),
      !expands,
    );
    root.setAttribute('aria-expanded', String(expands));
    header.getFocusDomRef()?.setAttribute('aria-expanded', String(expands));
    header.getFocusDomRef()?.setAttribute('aria-label', groupHeader.getLabel(header));

    // a horizontal group looks collapsed only when its entries have gone
    if (isVertical || expands) {
      showState(header);
    }
    await timeline._performExpandCollapse(key, expands);
    // The entry may be destroyed during the wait.
    if (!header.isDestroyed()) {
      showState(header);
      timeline._performUiChanges();
    }
  },
};

export default groupHeader;

function showState(header: TimelineItem): void {
  const isCollapsed = header._isGroupCollapsed();
  marks.toggle(header.getDomRef(), { GroupExpanded: !isCollapsed, GroupCollapsed: isCollapsed });
  groupHeader.getIcon(header);
}

/** A bar that leads into a group tells whether that group is expanded. */
function markBars(header: TimelineItem, root: HTMLElement, expands: boolean): void {
  const mark = (element: Element | null | undefined, group: Element | null | undefined) => {
    const key = group?.getAttribute('groupid') ?? undefined;
    // Without a key, _isGroupCollapsed would answer for the header's own group, so a neighbour
    // without one is left alone.
    for (const bar of key === undefined ? [] : marks.findAll(element, 'ItemBarV')) {
      marks.toggle(bar, { GroupNextExpanded: !header._isGroupCollapsed(key) });
    }
  };
  const container = root.parentElement;
  // Hidden entries are passed over: the bar that leads here is in the last one that shows.
  mark([...(container?.previousElementSibling?.children ?? [])].findLast(isDisplayed), root);
  // The way to the next group starts at this group's last entry when it expands, and at the header
  // itself when it collapses.
  mark(
    expands ? container?.lastElementChild : root,
    container?.nextElementSibling?.querySelector('li'),
  );
}

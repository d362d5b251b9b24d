/*
 * Makes the accounts of a group draggable by their headers and the places around them droppable,
 * and passes each drop on to the group's arrangement. setUp can be repeated after renderings: it
 * gives up elements that have left the page and equips those that are new, with one map per group
 * as its memory. During a drag all places of the group are highlighted, and a zone at the edge of
 * an account stands for the place next to it.
 */
import dragByFinger from '../../../../ui/dom/dragByFinger.ts';
import jQuery from '../../../../ui/dom/interactions.ts';
import type { TAccount } from './TAccount.ts';
import type { TAccountGroup } from './TAccountGroup.ts';

const CLASS = 'kawSuiteUiCommonsAccount';
const HANDLE = `.${CLASS}Header`;
const AREA = `${CLASS}GroupDroppingArea`;
const TOP = 'kawSuiteUiCommonsTAccountDropZoneTop';
const BOTTOM = 'kawSuiteUiCommonsTAccountDropZoneBottom';

type Widget = 'draggable' | 'droppable';

/** What has been set up. Renderings keep most elements, and drop others. */
const widgets = new WeakMap<TAccountGroup, Map<HTMLElement, Widget>>();

/** Lets the user drag the accounts of a group to other places of it. */
const dragAccounts = {
  setUp(group: TAccountGroup): void {
    const ready = widgets.get(group) ?? new Map<HTMLElement, Widget>();
    widgets.set(group, ready);
    release(ready, (element) => !element.isConnected);
    // Finding an element also notes it: Map.set returns the map, which is truthy, so a new element
    // passes the filter and is skipped the next time.
    const findNew = (selector: string, widget: Widget) =>
      [...group.getDomRef()!.querySelectorAll<HTMLElement>(selector)].filter(
        (element) => !ready.has(element) && ready.set(element, widget),
      );
    makeDraggable(group, findNew(`.${CLASS}`, 'draggable'));
    makeDroppable(group, findNew(`.${AREA}, .${TOP}, .${BOTTOM}`, 'droppable'));
  },

  release(group: TAccountGroup): void {
    release(widgets.get(group) ?? new Map(), () => true);
  },
};

export default dragAccounts;

/** The library would remember them for ever, and the accounts of a new row may take over what listens to fingers. */
function release(ready: Map<HTMLElement, Widget>, isGone: (element: HTMLElement) => boolean): void {
  // Entries of a Map may be deleted while it is walked through; the remaining ones are still
  // visited.
  for (const [element, widget] of ready) {
    if (isGone(element)) {
      const element$ = jQuery(element);
      // Calling destroy where the widget does not exist would throw, so its presence is checked
      // first.
      if (element$[widget]('instance')) {
        element$[widget]('destroy');
      }
      element$.find(HANDLE).off('touchstart touchmove touchend touchcancel');
      ready.delete(element);
    }
  }
}

function makeDraggable(group: TAccountGroup, accounts: HTMLElement[]): void {
  const root = group.getDomRef()!;
  // Accounts and places share a scope made from the group's id, so an account cannot be dropped in
  // another group.
  jQuery(accounts).draggable({
    scope: group.getId('content'),
    handle: HANDLE,
    delay: 100,
    revert: 'invalid',
    opacity: 0.6,
    zIndex: 500,
    helper(this: HTMLElement) {
      const copy = this.cloneNode(true) as HTMLElement;
      // The copy is in the page along with the original, so neither it nor anything inside it may
      // repeat an id.
      for (const element of [copy, ...copy.querySelectorAll('[id]')]) {
        element.removeAttribute('id');
      }
      // The copy keeps the width of the original, wherever it is put in the page.
      copy.style.width = `${this.offsetWidth}px`;
      return jQuery(copy);
    },
    start: ({ target }) => mark(root, target as Element, true),
    stop: ({ target }) => mark(root, target as Element, false),
  });
  // elsewhere on an account a finger scrolls the page
  dragByFinger(jQuery(accounts).find(HANDLE));
}

function makeDroppable(group: TAccountGroup, places: HTMLElement[]): void {
  // Leads from the dragged element back to its account. If the group no longer has that account,
  // the result is undefined and the drop has no effect.
  const accountOf = (element: Element) =>
    group.getAccounts().find((account) => account.getDomRef()?.contains(element));

  jQuery(places).droppable({
    scope: group.getId('content'),
    tolerance: 'pointer',
    over: ({ target }) => areaOf(target as Element)?.classList.add(`${AREA}ActiveSide`),
    out: ({ target }) => areaOf(target as Element)?.classList.remove(`${AREA}ActiveSide`),
    drop({ target }, { draggable }) {
      const area = areaOf(target as Element);
      const account = accountOf(draggable[0]);
      area?.classList.remove(`${AREA}ActiveSide`);
      if (area && account) {
        drop(group, account, area);
      }
    },
  });
}

function mark(root: Element, account: Element, isDragged: boolean): void {
  account.classList.toggle(`${CLASS}ItemDragging`, isDragged);
  for (const area of root.querySelectorAll(`.${AREA}`)) {
    area.classList.toggle(`${AREA}Highlight`, isDragged);
  }
}

/** The place before an account, or behind it, where the zones at its edges are meant. */
function areaOf(target: Element): Element | null {
  // For a place this may be null, which does no harm: the account is used just for the zones, and
  // they lie inside one.
  const account = target.closest(`.${CLASS}`);
  if (target.classList.contains(TOP)) {
    return account!.previousElementSibling;
  }
  return target.classList.contains(BOTTOM) ? account!.nextElementSibling : target;
}

/** Places and accounts take turns in a column. */
function drop(group: TAccountGroup, account: TAccount, area: Element): void {
  const column = area.parentElement!;
  const columns = [...column.parentElement!.children];
  // Only places are counted, not accounts. In a column of place, account, place, account, place, a
  // drop on the middle place gives 1, which is also the number of accounts before it. Columns
  // count from 0 among their siblings.
  const places = [...column.children].filter((child) => child.classList.contains(AREA));
  group._arrangement.put(account, columns.indexOf(column), places.indexOf(area));
}

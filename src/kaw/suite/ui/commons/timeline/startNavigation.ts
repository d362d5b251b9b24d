import type { Event } from '../../../../ui/base/Event.ts';
import type { Timeline } from '../Timeline.ts';
import type { TimelineItem } from '../TimelineItem.ts';
import { type Cell, TimelineNavigator } from '../TimelineNavigator.ts';
import marks from './marks.ts';

/** By a mouse, and by a finger. */
const PRESSES = ['mousedown', 'click'];

/** Gives the timeline's navigator what has been drawn; the first call makes it. */
function startNavigation(timeline: Timeline): void {
  const { items, showsMore } = timeline._output;
  const more = showsMore ? timeline._objects.getObject('MoreButton').getDomRef() : null;
  const elements = [...items.map((item) => item.getFocusDomRef()), more].filter(
    (element) => !!element,
  );
  const toRows = timeline._isVertical() ? toPairs : toLines;
  const rows = timeline._renderDblSided ? pad(toRows(items, more)) : undefined;

  timeline.oItemNavigation ??= createNavigator(timeline);
  timeline.oItemNavigation.updateReferences(timeline._getContentArea(), elements, rows);
}

export default startNavigation;

function createNavigator(timeline: Timeline): TimelineNavigator {
  const navigator = new TimelineNavigator().setPageSize(10);
  const select = (element: unknown, userAction: boolean) => {
    const selectedItem = timeline._output.items.find((item) => item.getFocusDomRef() === element);
    // the heading of a group only folds it, which a dialog that opens now would prevent
    if (selectedItem && !selectedItem._isGroupHeader) {
      timeline.fireSelect({ selectedItem, userAction });
    }
  };

  const isPress = (event: Event) => PRESSES.includes(event.getParameter('event')?.type);
  navigator.attachEvent('AfterFocus', (event: Event) =>
    select(navigator.getFocusedDomRef(), isPress(event)),
  );
  // who has closed what a press opened may open it again
  navigator.attachEvent('FocusAgain', (event: Event) => {
    if (isPress(event)) {
      select(navigator.getFocusedDomRef(), true);
    }
  });
  navigator.attachEvent('Enter', (event: Event) => select(event.getParameter('domRef'), true));
  timeline.addDelegate(navigator);
  return navigator;
}

/** Rows of a left and a right cell. */
function toPairs(items: TimelineItem[], more: Cell): Cell[][] {
  const rows: Cell[][] = [];
  for (const item of items) {
    const element = item.getFocusDomRef();
    const listItem = element?.closest('li');
    const row = rows.at(-1);

    if (marks.has(listItem, 'ItemWrapperVLeft') || marks.has(listItem, 'ItemOdd')) {
      rows.push([element]);
    } else if (row?.length === 1) {
      row.push(element);
    } else {
      rows.push([null, element]);
    }
  }
  if (more) {
    rows.push(rows.some((row) => row.length > 1) ? [null, more] : [more]);
  }
  return rows;
}

/** The upper and the lower line; a lower entry stands under the upper one before it. */
function toLines(items: TimelineItem[], more: Cell): Cell[][] {
  const top: Cell[] = [];
  const bottom: Cell[] = [];
  for (const item of items) {
    if (item._placementLine === 'top') {
      top.push(item.getFocusDomRef());
    } else {
      bottom[Math.max(bottom.length, top.length - 1)] = item.getFocusDomRef();
    }
  }
  if (more) {
    bottom[Math.max(bottom.length, top.length)] = more;
  }
  return [top, bottom];
}

function pad(rows: Cell[][]): Cell[][] {
  const length = rows.reduce((longest, row) => Math.max(longest, row.length), 0);
  return rows.map((row) => Array.from({ length }, (_, column) => row[column] ?? null));
}

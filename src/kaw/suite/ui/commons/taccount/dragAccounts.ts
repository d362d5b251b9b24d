import jQuery from '../../../../ui/dom/interactions.ts';
import Utils from '../Utils.ts';
import type { TAccount } from './TAccount.ts';
import type { TAccountGroup } from './TAccountGroup.ts';

const CLASS = 'kawSuiteUiCommonsAccount';
const AREA = `${CLASS}GroupDroppingArea`;
const TOP = 'kawSuiteUiCommonsTAccountDropZoneTop';
const BOTTOM = 'kawSuiteUiCommonsTAccountDropZoneBottom';

/** Renderings keep the elements, so each is set up once. */
const ready = new WeakSet<Element>();

/** Lets the user drag the accounts of a group to other places of it. */
function dragAccounts(group: TAccountGroup): void {
  const scope = group.getId('content');
  const root = group.getDomRef()!;
  const findNew = (selector: string) =>
    [...root.querySelectorAll<HTMLElement>(selector)].filter(
      (element) => !ready.has(element) && ready.add(element),
    );
  const accountOf = (element: Element) =>
    group.getAccounts().find((account) => account.getDomRef()?.contains(element));

  const accounts = findNew(`.${CLASS}`);
  jQuery(accounts).draggable({
    scope,
    handle: `.${CLASS}Header`,
    delay: 100,
    revert: 'invalid',
    opacity: 0.6,
    zIndex: 500,
    helper(this: HTMLElement) {
      const copy = this.cloneNode(true) as HTMLElement;
      copy.removeAttribute('id');
      copy.style.width = `${this.offsetWidth}px`;
      return jQuery(copy);
    },
    start: ({ target }) => mark(root, target as Element, true),
    stop: ({ target }) => mark(root, target as Element, false),
  });
  if (accounts.length > 0) {
    Utils._setupMobileDraggable(jQuery(accounts));
  }

  jQuery(findNew(`.${AREA}, .${TOP}, .${BOTTOM}`)).droppable({
    scope,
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

export default dragAccounts;

function mark(root: Element, account: Element, isDragged: boolean): void {
  account.classList.toggle(`${CLASS}ItemDragging`, isDragged);
  for (const area of root.querySelectorAll(`.${AREA}`)) {
    area.classList.toggle(`${AREA}Highlight`, isDragged);
  }
}

/** The place before an account, or behind it, where the zones at its edges are meant. */
function areaOf(target: Element): Element | null {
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
  const places = [...column.children].filter((child) => child.classList.contains(AREA));
  group._arrangement.put(account, columns.indexOf(column), places.indexOf(area));
}

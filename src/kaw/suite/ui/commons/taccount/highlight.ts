import { Element as UIElement } from '../../../../ui/core/Element.ts';
import type { TAccountItem } from './TAccountItem.ts';

const SELECTED = 'kawSuiteUiCommonsAccountItemSelected';
const BY_GROUP = `${SELECTED}ByGroup`;
const ITEM = 'kawSuiteUiCommonsAccountItem';

/** That of the whole document. */
let selected: TAccountItem | null = null;

/** The posting that the user has chosen, and those that belong to it in all accounts of the document. */
const highlight = {
  classesOf(item: TAccountItem): string[] {
    return [...(item === selected ? [SELECTED] : []), ...(isInGroup(item) ? [BY_GROUP] : [])];
  },

  /** Choosing one that stands out ends it. */
  toggle(item: TAccountItem): void {
    selected = highlight.classesOf(item).length > 0 ? null : item;
    highlight.show();
  },

  /** Writes the marks on what is drawn. */
  show(): void {
    for (const marked of document.querySelectorAll(`.${SELECTED}, .${BY_GROUP}`)) {
      marked.classList.remove(SELECTED, BY_GROUP);
      if (marked.classList.contains(ITEM)) {
        marked.setAttribute('aria-selected', 'false');
      }
    }
    for (const element of document.querySelectorAll(`.${ITEM}`)) {
      const item = UIElement.closestTo<TAccountItem>(element);
      const classes = item ? highlight.classesOf(item) : [];
      if (item && classes.length > 0) {
        element.classList.add(...classes);
        element.setAttribute('aria-selected', 'true');
      }
      if (item && classes.includes(BY_GROUP)) {
        const account = item._getAccount();
        account?.getDomRef()?.classList.add(BY_GROUP);
        account?._getGroup()?.getDomRef()?.classList.add(BY_GROUP);
      }
    }
  },

  forget(item: TAccountItem): void {
    selected = selected === item ? null : selected;
  },
};

export default highlight;

function isInGroup(item: TAccountItem): boolean {
  const group = selected?.getGroup();
  return !!group && item.getGroup() === group && !!selected!._getAccount()?._getGroup();
}

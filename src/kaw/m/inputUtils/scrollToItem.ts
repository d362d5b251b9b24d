import type { Element } from '../../ui/core/Element.ts';

/** Scrolls the content of a popup just as far as it takes to show the item. */
function scrollToItem(item: Element | null | undefined, popup: Element | null | undefined): void {
  const element = item?.getDomRef();
  const content = popup?.getDomRef('cont');
  if (!element || !content?.clientHeight) {
    return;
  }
  const top = element.offsetTop;
  const bottom = top + element.offsetHeight;
  if (content.scrollTop > top) {
    content.scrollTop = top;
  } else if (bottom > content.scrollTop + content.clientHeight) {
    content.scrollTop = Math.ceil(bottom - content.clientHeight);
  }
}

export default scrollToItem;

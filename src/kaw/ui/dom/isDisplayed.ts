/** Whether an element stands in the document and neither it nor anything around it is hidden. */
function isDisplayed(element: Element): boolean {
  if (!element.isConnected || getComputedStyle(element).visibility === 'hidden') {
    return false;
  }
  for (let node: Element | null = element; node; node = parentAcrossShadow(node)) {
    if (getComputedStyle(node).display === 'none') {
      return false;
    }
  }
  return true;
}

function parentAcrossShadow(element: Element): Element | null {
  return element.parentElement ?? (element.getRootNode() as Partial<ShadowRoot>).host ?? null;
}

export default isDisplayed;

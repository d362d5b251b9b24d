/** What an element holds can be reached by the Tab key only while the focus is inside. */
const KEPT = 'data-tabindex';

const tabStops = {
  open(root: Element | null): void {
    for (const element of root?.querySelectorAll<HTMLElement>(`[${KEPT}]`) ?? []) {
      element.setAttribute('tabindex', element.getAttribute(KEPT)!);
      element.removeAttribute(KEPT);
    }
  },

  close(root: Element | null): void {
    const stops = 'a[href], button, input, textarea, select, [tabindex]';
    for (const element of root?.querySelectorAll<HTMLElement>(stops) ?? []) {
      if (element.tabIndex >= 0) {
        element.setAttribute(KEPT, String(element.tabIndex));
        element.setAttribute('tabindex', '-1');
      }
    }
  },
};

export default tabStops;

/** Parts of the page that belong to no popup and yet count as inside every one, named by selectors. */
const selectors = new Set<string>();

const ExternalContent = {
  add(selector: string): void {
    selectors.add(selector);
  },

  remove(selector: string): void {
    selectors.delete(selector);
  },

  contains(element: Element): boolean {
    return [...selectors].some((selector) => element.closest(selector));
  },

  getElements(): HTMLElement[] {
    return [...selectors].flatMap((selector) => [
      ...document.querySelectorAll<HTMLElement>(selector),
    ]);
  },
};

export default ExternalContent;

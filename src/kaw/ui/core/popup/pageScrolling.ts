/** Keeps the page from scrolling behind a modal popup. */

const HELD = { overflow: 'hidden', 'scrollbar-gutter': 'stable' };

/** What the page had set itself. */
let former: Map<string, string> | undefined;

const pageScrolling = {
  hold(): void {
    if (former) {
      return;
    }
    const { style, clientWidth } = document.documentElement;
    former = new Map();
    for (const [name, value] of Object.entries(HELD)) {
      // the page keeps its width where the scroll bar takes room, and only there
      if (name === 'overflow' || clientWidth < window.innerWidth) {
        former.set(name, style.getPropertyValue(name));
        style.setProperty(name, value);
      }
    }
  },

  release(): void {
    for (const [name, value] of former ?? []) {
      document.documentElement.style.setProperty(name, value);
    }
    former = undefined;
  },
};

export default pageScrolling;

/** What had the focus when the layer over a busy control took it, by that layer. */
const owners = new WeakMap<Element, Element>();

const focusOwner = {
  /** The node that has the focus, or gets it back when nothing covers it any more. */
  get(): Element | null {
    let node = document.activeElement;
    while (node && owners.has(node)) {
      node = owners.get(node)!;
    }
    return node;
  },

  remember(layer: Element, owner: Element): void {
    owners.set(layer, owner);
  },
};

export default focusOwner;

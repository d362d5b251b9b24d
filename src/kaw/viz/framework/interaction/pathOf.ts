/** An element and those above it, up to the root of its chart or to where it has been cut off. */
function pathOf(target: Element | undefined, root: Element): Element[] {
  const path: Element[] = [];

  for (let node = target ?? null; node; node = node === root ? null : node.parentElement) {
    path.push(node);
  }
  return path;
}

export default pathOf;

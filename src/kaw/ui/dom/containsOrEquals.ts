/** Whether a node lies inside the container or is the container itself. */
function containsOrEquals(
  container: Node | null | undefined,
  node: Node | Window | null | undefined,
): boolean {
  if (!container || !node || node === document || node === window) {
    return false;
  }
  return container.contains(node as Node);
}

export default containsOrEquals;

import type { ShortcutHint } from '../ShortcutHint.ts';

/** By the id of the node that shows them. */
const hints = new Map<string, ShortcutHint[]>();

/** Which nodes of the page show hints. They have no title of their own: the hint includes it. */
const HintRegistry = {
  isDOMIDRegistered(nodeId: string): boolean {
    return hints.has(nodeId);
  },

  add(nodeId: string, hint: ShortcutHint): void {
    hints.set(nodeId, [...(hints.get(nodeId) ?? []), hint]);
  },

  remove(nodeId: string): void {
    hints.delete(nodeId);
  },

  /** Empty when there is nothing to tell. */
  getText(nodeId: string): string {
    const texts = (hints.get(nodeId) ?? []).map((hint) => hint._getShortcutText());
    return [...new Set(texts.filter(Boolean))].join(', ');
  },
};

export default HintRegistry;

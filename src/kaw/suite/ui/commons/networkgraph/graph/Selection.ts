/** Which nodes and lines of a graph are selected. */
import type { Graph } from '../Graph.ts';
import { Line } from '../Line.ts';
import markerClasses from '../markerClasses.ts';
import type { Node } from '../Node.ts';

/**
 * Changes which nodes and lines are selected, and keeps two maps on the graph in step with what
 * the elements say of themselves. `selectNode` and `selectLine` scroll if asked and then go
 * through `select`, which clears the other elements unless told not to, sets the new state and the
 * focus, and fires one event for the whole change. The maps are written by `note`, one element at
 * a time, or built anew by `readAll`.
 */
export interface SelectionSettings<Selectable extends Node | Line = Node | Line> {
  element: Selectable;
  scroll?: boolean;
  /** Else a selected element is deselected. */
  alwaysSelect?: boolean;
  /** The others stay selected. */
  preventDeselect?: boolean | undefined;
  /** With false, the focus stays. */
  setFocus?: boolean;
  /**
   * Moves the focus to an element that lacks it, even when `setFocus` is false.
   */
  forceFocus?: boolean;
  /**
   * Read for nodes only; with false, their action buttons are left as they are.
   */
  renderActionButtons?: boolean;
}

export class Selection {
  readonly #graph: Graph;

  constructor(graph: Graph) {
    this.#graph = graph;
  }

  /** Each element tells when it was selected or deselected. */
  note(element: Node | Line): void {
    // Nodes and lines have separate maps, so a node key may equal a line id.
    const [selected, key] =
      element instanceof Line
        ? [this.#graph._mSelectedLines as Map<string, Node | Line>, element._getLineId()]
        : [this.#graph._mSelectedNodes as Map<string, Node | Line>, element.getKey() ?? ''];
    if (element.getSelected()) {
      selected.set(key, element);
    } else if (selected.get(key) === element) {
      // Only the element that holds the entry may remove it. Otherwise, deselecting one of two
      // nodes with the same key would drop the other.
      selected.delete(key);
    }
  }

  /** Takes over what the elements say of themselves. */
  readAll(): void {
    const graph = this.#graph;
    graph._mSelectedNodes = new Map();
    graph._mSelectedLines = new Map();
    for (const element of [...graph.getNodes(), ...graph.getLines()]) {
      this.note(element);
    }
  }

  /** Answers what was deselected. */
  deselectAll(isSilent = false): (Node | Line)[] {
    const graph = this.#graph;
    // Copied into an array first, because deselecting an element can change the maps during the
    // loop.
    const items = [...graph._mSelectedNodes.values(), ...graph._mSelectedLines.values()];
    const classes = Object.values(markerClasses);

    for (const element of graph.getDomRef('scroller')?.querySelectorAll(selectorOf(classes)) ??
      []) {
      element.classList.remove(...classes);
    }
    for (const item of items) {
      item.setSelected(false);
    }
    for (const node of graph._aShadedNodes) {
      node._setNodeOpacity(false);
    }
    graph._aShadedNodes = [];
    for (const line of graph.getLines()) {
      line.showActionButtons(false);
    }
    // `select` asks for silence, as it fires its own event that includes these items.
    if (!isSilent && items.length > 0) {
      graph.fireSelectionChange({ items });
    }
    return items;
  }

  select(settings: SelectionSettings): void {
    const { element, alwaysSelect, preventDeselect, setFocus, forceFocus } = settings;
    const graph = this.#graph;
    // Must be read before `deselectAll`, which would make a selected element look unselected and
    // turn the toggle around.
    const isSelected = !element.getSelected();
    const { VISIBLE_ACTIONS_BUTTONS_CLASS } = markerClasses;
    const drawing = graph.getDomRef('scroller');
    for (const other of drawing?.querySelectorAll(`.${VISIBLE_ACTIONS_BUTTONS_CLASS}`) ?? []) {
      other.classList.remove(VISIBLE_ACTIONS_BUTTONS_CLASS);
    }

    let others: (Node | Line)[] = [];
    if (preventDeselect) {
      // A pure toggle: `alwaysSelect` has no effect here.
      element.setSelected(isSelected);
    } else {
      // The element itself is left out, since it is added to the event below and would be listed
      // twice.
      others = this.deselectAll(true).filter((item) => item !== element);
      if (setFocus) {
        graph.defocus();
      }
      // For an element that was selected, `isSelected` is false: it stays deselected, unless
      // `alwaysSelect` selects it again.
      element.setSelected(isSelected || !!alwaysSelect);
    }
    // Leaving `setFocus` out moves the focus too; only an explicit false prevents it.
    if (setFocus !== false || (forceFocus && !element._hasFocus())) {
      graph.setFocus({ item: element });
    }
    graph.fireSelectionChange({ items: [...others, element] });
  }

  selectNode(settings: SelectionSettings<Node>): void {
    const { element, scroll, renderActionButtons } = settings;
    const isInCollapsedGroup = element._isInCollapsedGroup();
    if (scroll) {
      this.#graph._scrollToElement(element);
    }
    // A node hidden in a collapsed group is scrolled to, but neither selected nor reported.
    if (!isInCollapsedGroup) {
      this.select(settings);
      if (renderActionButtons !== false) {
        // Follows the state after the toggle, so deselecting a node hides its buttons.
        element.showActionButtons(element.getSelected());
      }
    }
  }

  selectLine(settings: SelectionSettings<Line>): void {
    if (settings.scroll) {
      this.#graph._scrollToElement(settings.element);
    }
    this.select(settings);
  }
}
export default Selection;

function selectorOf(classes: string[]): string {
  return classes.map((name) => `.${name}`).join(', ');
}

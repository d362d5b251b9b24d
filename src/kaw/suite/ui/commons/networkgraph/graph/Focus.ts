/**
 * The one thing in a graph that has the focus: an element, or one of its buttons. The document's focus is
 * on the frame of the graph meanwhile, which tells screen readers what the user has reached.
 */
import getText from '../../util/getText.ts';
import type { Graph } from '../Graph.ts';
import { Group, type GroupButton } from '../Group.ts';
import { Node } from '../Node.ts';
import type { GraphElement } from './places.ts';

export interface FocusRecord {
  item?: GraphElement | null;
  /** Its element in the document; those that every group has go by their names. */
  button?: Element | GroupButton | null;
}

const { MENU } = Group.BUTTONS;
const FRAME_HIDDEN = 'kawSuiteUiCommonsNetworkGraphContentFocusHidden';

export class Focus {
  readonly #graph: Graph;

  constructor(graph: Graph) {
    this.#graph = graph;
  }

  set(focus: FocusRecord | null, isForced = false): void {
    const graph = this.#graph;
    if (!isForced && isSame(focus, graph._oFocus)) {
      this.announce(focus);
      return;
    }
    this.remove();
    graph.getFocusDomRef()?.focus({ preventScroll: true });

    if (focus?.item) {
      mark(focus, true);
    }
    graph._oFocus = focus;
    graph._ensureOnScreen(focus?.item);
    this.announce(focus);
  }

  /** Marks a new drawing. Who is elsewhere on the page by now stays there. */
  restore(): void {
    const focus = this.#graph._oFocus;
    if (focus?.item?.getParent() !== this.#graph) {
      this.#graph._oFocus = null;
    } else {
      if (focus.button instanceof Element) {
        focus.button = document.getElementById(focus.button.id);
      }
      mark(focus, true);
    }
    this.announce(this.#graph._oFocus);
  }

  /** Takes the marks away. The record stays until another takes its place. */
  remove(): void {
    const focus = this.#graph._oFocus;
    if (focus?.item) {
      mark(focus, false);
    }
  }

  /** Has screen readers say what was reached, which shows that it has the focus. */
  announce(focus: FocusRecord | null): void {
    const graph = this.#graph;
    const frame = graph.getFocusDomRef();
    frame?.setAttribute('aria-live', 'assertive');
    // one ring is enough
    frame?.classList.toggle(FRAME_HIDDEN, !!focus?.item);
    graph._setAriaLabelForWrapper();
    graph._setAccessibilityTitle(focus ? this.#describe(focus) : content());
  }

  #describe({ item, button }: FocusRecord): string {
    if (!item) {
      this.#graph._setAriaLabelForWrapper(content());
      return ' ';
    }
    if (!button) {
      return item._getAccessibilityLabel(this.#graph);
    }
    if (button === item.getDomRef('checkbox')) {
      return `${item.getTitle() ?? ''} ${item._getHeaderCheckbox?.().getAccessibilityInfo().description}`;
    }
    if (item instanceof Group) {
      return describeGroupButton(item, button);
    }
    return item instanceof Node ? this.#describeNodeButton(item, button as Element) : content();
  }

  #describeNodeButton(node: Node, button: Element): string {
    const title = node._getActionButtonTitle(button, this.#graph);
    const isExpandButton = button === node._buttons.getExpandButton();
    return isExpandButton ? `${title} ${node._oExpandState}` : title;
  }
}
export default Focus;

function content(): string {
  return getText('NETWORK_GRAPH_ACCESSIBILITY_CONTENT');
}

function describeGroupButton(group: Group, button: unknown): string {
  const action = getText('NETWORK_GRAPH_ACCESSIBILITY_ACTION_BUTTON');
  if (button === MENU) {
    return `${getText('NETWORK_GRAPH_GROUP_DETAIL')} ${action}`;
  }
  const state = getText(`NETWORK_GRAPH_${group.getCollapsed() ? 'COLLAPSED' : 'EXPANDED'}`);
  const toggle = getText('NETWORK_GRAPH_ACCESSIBILITY_TOGGLE_STATE');
  return `${getText('NETWORK_GRAPH_EXPAND_COLLAPSE')} ${action} ${state}.${toggle}`;
}

function isSame(a: FocusRecord | null, b: FocusRecord | null): boolean {
  return (a?.item ?? null) === (b?.item ?? null) && (a?.button ?? null) === (b?.button ?? null);
}

function mark({ item, button }: FocusRecord, hasFocus: boolean): void {
  if (button instanceof Element) {
    item?._setActionButtonFocus(button, hasFocus);
  } else if (item instanceof Group && button) {
    item[button === MENU ? '_setMenuButtonFocus' : '_setCollapseButtonFocus'](hasFocus);
  } else {
    item?._setFocus(hasFocus);
  }
}

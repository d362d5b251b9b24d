/** Leads the focus through a graph by keys: from element to element, and over their buttons. */
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import Keys from '../../../../ui/events/KeyCodeTable.ts';
import getText from '../util/getText.ts';
import tabPast from '../util/tabPast.ts';
import type { Graph } from './Graph.ts';
import { Group } from './Group.ts';
import type { FocusRecord } from './graph/Focus.ts';
import type { GraphElement } from './graph/places.ts';
import { type Direction, Grid, type Place } from './keyboard/Grid.ts';
import press from './keyboard/press.ts';
import { Line } from './Line.ts';
import { Node } from './Node.ts';

const PAGE_SIZE = 5;

/** Registered with the graph as a delegate, so that its key events arrive here. */
export class KeyboardNavigator {
  readonly #graph: Graph;
  #latestGrid: Grid | undefined;
  /** The user has just left the last button before the content; the way back leads there. */
  #comesFromToolbar = false;

  readonly #actions = new Map<number, () => void>([
    [Keys.ENTER, () => press.enter(this.#focus)],
    [Keys.SPACE, () => this.#select(false)],
    [Keys.F2, () => press.details(this.#focus)],
    [Keys.F7, () => this.#leaveButton()],
    [Keys.ARROW_LEFT, () => this.#move('left')],
    [Keys.ARROW_RIGHT, () => this.#move('right')],
    [Keys.ARROW_UP, () => this.#move('up')],
    [Keys.ARROW_DOWN, () => this.#move('down')],
    [Keys.HOME, () => this.#moveToEnd('left')],
    [Keys.END, () => this.#moveToEnd('right')],
    [Keys.PAGE_UP, () => this.#movePage('up')],
    [Keys.PAGE_DOWN, () => this.#movePage('down')],
  ]);

  readonly #actionsWithControl = new Map<number, () => void>([
    [Keys.A, () => this.#selectAll()],
    [Keys.SPACE, () => this.#select(true)],
    [Keys.HOME, () => this.#moveToEnd('up')],
    [Keys.END, () => this.#moveToEnd('down')],
    [Keys.DIGIT_0, () => this.#graph._zoom({ zoomLevel: 1 })],
    [Keys.NUMPAD_0, () => this.#graph._zoom({ zoomLevel: 1 })],
    [Keys.PLUS, () => this.#graph._zoom({ deltaY: 1 })],
    [Keys.NUMPAD_PLUS, () => this.#graph._zoom({ deltaY: 1 })],
    // the sign is where other keyboards have the slash
    [Keys.MINUS, () => this.#graph._zoom({ deltaY: -1 })],
    [Keys.SLASH, () => this.#graph._zoom({ deltaY: -1 })],
    [Keys.NUMPAD_MINUS, () => this.#graph._zoom({ deltaY: -1 })],
  ]);

  constructor(graph: Graph) {
    this.#graph = graph;
    graph.addEventDelegate(this);
  }

  /** Follows what was drawn, hidden or shown. */
  update(): void {
    this.#latestGrid = undefined;
  }

  onkeydown(event: ControlEvent): void {
    const { which = 0, ctrlKey, metaKey, shiftKey } = event;
    if (!this.#graph._bIsLayedOut || this.#isOutside(event) || !this.#graph.getFocus()?.item) {
      return;
    }
    const actions = ctrlKey || metaKey ? this.#actionsWithControl : this.#actions;
    const action = which === Keys.F6 ? () => this.#skip(!!shiftKey) : actions.get(which);
    if (action && !event.isMarked()) {
      event.setMarked();
      event.preventDefault();
      event.stopPropagation();
      action();
    }
  }

  onkawtabnext(event: ControlEvent): void {
    this.#tab(event, 'right');
  }

  onkawtabprevious(event: ControlEvent): void {
    this.#tab(event, 'left');
  }

  /** Made when the user moves: until then, many elements may be hidden one by one. */
  get #grid(): Grid {
    this.#latestGrid ??= new Grid(this.#graph);
    return this.#latestGrid;
  }

  get #focus(): FocusRecord {
    return this.#graph.getFocus() ?? {};
  }

  get #place(): Place | undefined {
    return this.#grid.placeOf(this.#focus.item);
  }

  /** The toolbar above the content has keys of its own. */
  #isOutside({ target }: ControlEvent): boolean {
    return !this.#graph.getFocusDomRef()?.contains(target);
  }

  // moves

  #move(direction: Direction): void {
    const place = this.#place;
    this.#goTo(place && this.#grid.next(place, direction));
  }

  #moveToEnd(direction: Direction): void {
    const place = this.#place;
    this.#goTo(place && this.#grid.end(place, direction));
  }

  #movePage(direction: Direction): void {
    let place = this.#place;
    for (let count = 0; place && count < PAGE_SIZE; count += 1) {
      place = this.#grid.next(place, direction) ?? place;
    }
    this.#goTo(place);
  }

  #goTo(place: Place | undefined): void {
    const item = place && this.#grid.at(place);
    if (item && item !== this.#focus.item) {
      this.#graph.setFocus({ item });
    }
  }

  #leaveButton(): void {
    const { item, button } = this.#focus;
    if (button) {
      this.#graph.setFocus({ item }, true);
    }
  }

  #skip(isBack: boolean): void {
    this.#leaveButton();
    this.#move(isBack ? 'left' : 'right');
  }

  // the Tab key, which reaches the buttons too

  #tab(event: ControlEvent, direction: 'left' | 'right'): void {
    const wrapper = this.#graph.getFocusDomRef();
    const isOutside = this.#isOutside(event);
    if (!this.#graph._bIsLayedOut) {
      return;
    }

    wrapper?.setAttribute('aria-live', isOutside ? 'off' : 'assertive');
    if (isOutside) {
      const button = this.#graph._toolbar.fullScreenButton.getDomRef();
      this.#comesFromToolbar = !!button?.contains(event.target);
      return;
    }
    this.#graph._setAriaLabelForWrapper(getText('NETWORK_GRAPH_ACCESSIBILITY_LABEL'));
    if (this.#tabOverButtons(direction) || this.#tabToElement(direction)) {
      event.preventDefault();
      event.stopPropagation();
    } else if (direction === 'right') {
      tabPast(wrapper, true);
    }
  }

  /** Answers whether the focus has stayed with the element and its buttons. */
  #tabOverButtons(direction: 'left' | 'right'): boolean {
    const { item, button } = this.#focus;
    const buttons = item ? buttonsOf(item) : [];
    const index = button ? Math.max(buttons.indexOf(button), 0) : -1;
    const next = index + (direction === 'right' ? 1 : -1);

    if (buttons.length === 0 || next < -1 || next >= buttons.length) {
      return false;
    }
    this.#graph.setFocus({ item, button: buttons[next] ?? null }, true);
    return true;
  }

  /** On the way back, the last button of an element comes first. Where there is none, the graph is left. */
  #tabToElement(direction: 'left' | 'right'): boolean {
    const place = this.#place;
    const next = place ? this.#grid.next(place, direction) : this.#findStart(direction);
    const item = next && this.#grid.at(next);
    const button = item && direction === 'left' ? buttonsOf(item).at(-1) : null;

    this.#graph.setFocus(item ? { item, button: button ?? null } : null);
    return !!item;
  }

  #findStart(direction: 'left' | 'right'): Place | undefined {
    const { elements } = this.#grid;
    if (direction === 'left' && this.#comesFromToolbar) {
      this.#comesFromToolbar = false;
      return undefined;
    }
    return this.#grid.placeOf(elements.at(direction === 'left' ? -1 : 0));
  }

  // selection

  /** A button is pressed by the same key. */
  #select(preventDeselect: boolean): void {
    const { item, button } = this.#focus;
    if (button) {
      press.enter(this.#focus);
      return;
    }
    const settings = { setFocus: false, preventDeselect };
    if (item instanceof Line) {
      this.#graph._selectLine({ element: item, ...settings });
    } else if (item && !(item instanceof Group)) {
      this.#graph._selectNode({ element: item, renderActionButtons: false, ...settings });
    }
  }

  /** Selects all nodes and lines, or none where all are selected. */
  #selectAll(): void {
    const items = this.#grid.elements.filter(
      (item) => item instanceof Line || item instanceof Node,
    );
    const areAll = items.every((item) => item.getSelected());
    for (const item of items) {
      item.setSelected(!areAll);
    }
  }
}
export default KeyboardNavigator;

/** In the order in which they are reached. */
function buttonsOf(item: GraphElement): NonNullable<FocusRecord['button']>[] {
  const box = item.getDomRef('checkbox');
  return [...(box ? [box] : []), ...actionButtonsOf(item)];
}

function actionButtonsOf(item: GraphElement): NonNullable<FocusRecord['button']>[] {
  if (item instanceof Group) {
    return item.getDomRef('menu') ? Object.values(Group.BUTTONS) : [];
  }
  if (item instanceof Line) {
    return item._hasVisibleActionButtons() ? item._getEnabledActionButtons() : [];
  }
  return item.hasVisibleActionButtons() ? item.getEnabledActionButtons() : [];
}

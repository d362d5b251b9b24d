import dragByFinger from '../../../../ui/dom/dragByFinger.ts';
import interactions from '../../../../ui/dom/interactions.ts';
import type { CalculationBuilderExpression } from '../CalculationBuilderExpression.ts';

type Widget = 'draggable' | 'droppable' | 'selectable';

const TILE = '.kawCalculationBuilderItem';
const SELECTED = 'ui-selected';
const DRAGGING = 'kawCalculationBuilderDragging';
/** On the strip while something is dragged. */
const MOVING = 'kawCalculationBuilderExpressionMoving';

/**
 * Tiles, and the selection as a whole, are dragged along the row and dropped on delimiters. A
 * rectangle that is drawn over the row selects.
 *
 * Elements outlive a rendering, so what they were given is noted here and taken off before the next.
 */
export class TileDragging {
  readonly #strip: CalculationBuilderExpression;
  readonly #widgets = new Map<Element, Widget>();

  constructor(strip: CalculationBuilderExpression) {
    this.#strip = strip;
  }

  /** Whatever takes part already is left as it is. */
  start(): void {
    const root = this.#strip.getDomRef();
    const wrapper = this.#strip.getDomRef('selected');
    if (!root || !wrapper || this.#strip._isReadOnly()) {
      return;
    }
    for (const tile of this.#strip._findParts(TILE)) {
      this.#once(tile, 'draggable', () => this.#makeDraggable(tile));
    }
    this.#once(wrapper, 'draggable', () => this.#makeDraggable(wrapper));
    for (const delimiter of this.#strip._getDelimiters()) {
      this.#once(delimiter, 'droppable', () => this.#makeDropZone(delimiter));
    }
    this.#once(root, 'selectable', () => this.#makeSelectable(root));
  }

  /** Everything, or the parts that are about to go. */
  release(elements: Iterable<Element> = [...this.#widgets.keys()]): void {
    for (const element of elements) {
      const widget = this.#widgets.get(element);
      const element$ = interactions(element as HTMLElement);
      // the tiles of destroyed items have lost theirs
      if (widget && element$[widget]('instance')) {
        element$[widget]('destroy');
        element$.off('touchstart touchmove touchend touchcancel');
      }
      this.#widgets.delete(element);
    }
  }

  #once(element: Element, widget: Widget, setUp: () => void): void {
    if (!this.#widgets.has(element)) {
      this.#widgets.set(element, widget);
      setUp();
    }
  }

  #makeDraggable(element: HTMLElement): void {
    const draggable$ = interactions(element).draggable({
      axis: 'x',
      // the row has no more beside it, and places that move away are missed
      scroll: false,
      revert: 'invalid',
      delay: 100,
      cursor: 'move',
      // selected tiles are dragged together
      cancel: this.#isSelection(element) ? '' : `.${SELECTED}`,
      appendTo: this.#strip._getBuilder().getDomRef()!,
      scope: this.#getScope(),
      helper: () => this.#createHelper(element),
      start: () => {
        this.#setDragging(true);
        element.classList.add(DRAGGING);
        if (!this.#isSelection(element)) {
          this.#strip._deselect();
        }
      },
      stop: () => {
        element.classList.remove(DRAGGING);
        this.#setDragging(false);
      },
    });
    dragByFinger(draggable$, { isSideways: true });
  }

  /** A selected tile takes all that are selected with it. */
  #createHelper(element: HTMLElement): HTMLElement {
    this.#strip._highlightBrackets();
    const copy = element.cloneNode(true) as HTMLElement;
    for (const part of [copy, ...copy.querySelectorAll('[id]')]) {
      part.removeAttribute('id');
    }
    const isSelection = this.#isSelection(element);
    copy.classList.remove('kawCalculationBuilderSelected');
    copy.classList.add(isSelection ? 'kawCalculationBuilderDraggingSelectedClone' : DRAGGING);
    copy.style.pointerEvents = 'none';
    return copy;
  }

  #makeDropZone(delimiter: HTMLElement): void {
    const classes = { 'ui-droppable-active': 'kawCalculationBuilderDroppableActive' };
    const options: JQueryUI.DroppableOptions & { classes: object } = {
      scope: this.#getScope(),
      tolerance: 'pointer',
      classes,
      drop: (_event, { draggable }) => {
        const strip = this.#strip;
        if (!this.#isSelection(draggable[0])) {
          strip._selectItems([draggable[0]]);
        }
        strip._moveItems('MOUSE', Number(delimiter.getAttribute('index')));
      },
    };
    interactions(delimiter).droppable(options);
  }

  /** Tiles are looked for when a rectangle begins: with thousands of them that takes seconds. */
  #makeSelectable(root: HTMLElement): void {
    const row$ = interactions(root).selectable({
      filter: '',
      cancel: '.kawCalculationBuilderCancelSelectable, .kawCalculationBuilderItemExpandButton',
      distance: 5,
      start: () => {
        this.#strip._deselect();
        this.#strip._instantClose();
      },
      stop: () => this.#strip._selectItems(this.#strip._findParts(`.${SELECTED}`)),
    });
    row$.selectable('option', 'filter', TILE);
  }

  #setDragging(isOn: boolean): void {
    this.#strip._bDragging = isOn;
    this.#strip.getDomRef()?.classList.toggle(MOVING, isOn);
  }

  #isSelection(element: Element): boolean {
    return element === this.#strip.getDomRef('selected');
  }

  #getScope(): string {
    return this.#strip.getId('scope');
  }
}

export default TileDragging;

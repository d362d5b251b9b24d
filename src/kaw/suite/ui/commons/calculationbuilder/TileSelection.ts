import type { CalculationBuilderExpression } from '../CalculationBuilderExpression.ts';

const SELECTED = 'ui-selected';

/**
 * The run of tiles that the user moves or deletes together. Each stands with the delimiter after it
 * in one wrapper, which can be dragged.
 */
export class TileSelection {
  /** The places of the first and the last selected tile. Nothing is selected where last is before first. */
  first = 0;
  last = -1;
  readonly #strip: CalculationBuilderExpression;

  constructor(strip: CalculationBuilderExpression) {
    this.#strip = strip;
  }

  isEmpty(): boolean {
    return this.last < this.first;
  }

  /** Adds a tile that stands beside the selection, or takes its outermost ones away. */
  toggle(tile: Element): void {
    const place = this.#findPlace(tile);
    if (place < 0 || this.#strip._isReadOnly()) {
      return;
    }
    const { first, last } = this;
    if (this.isEmpty()) {
      this.setRange(place, place);
    } else if (place === first) {
      this.setRange(first + 1, last);
    } else if (place === last) {
      this.setRange(first, last - 1);
    } else if (place > first && place < last) {
      this.clear();
    } else if (place === first - 1) {
      this.setRange(place, last);
    } else if (place === last + 1) {
      this.setRange(first, place);
    } else {
      this.setRange(place, place);
    }
    this.#strip._setCorrectFocus();
  }

  extendTo(tile: Element): void {
    const place = this.#findPlace(tile);
    if (this.isEmpty() || (place >= this.first && place <= this.last)) {
      this.toggle(tile);
    } else if (place >= 0 && !this.#strip._isReadOnly()) {
      this.setRange(Math.min(place, this.first), Math.max(place, this.last));
      this.#strip._setCorrectFocus();
    }
  }

  /** The tiles stand side by side. */
  take(tiles: Element[]): void {
    const places = tiles.map((tile) => this.#findPlace(tile)).filter((place) => place >= 0);
    if (places.length > 0 && !this.#strip._isReadOnly()) {
      this.setRange(Math.min(...places), Math.max(...places));
    }
  }

  clear(): void {
    const wrapper = this.#strip.getDomRef('selected');
    if (wrapper) {
      for (const tile of wrapper.querySelectorAll(`.${SELECTED}`)) {
        tile.classList.remove(SELECTED);
      }
      wrapper.before(...wrapper.children);
      // the next rendering expects it there
      this.#strip.getDomRef()!.prepend(wrapper);
    }
    this.first = 0;
    this.last = -1;
  }

  setRange(first: number, last: number): void {
    this.clear();
    const wrapper = this.#strip.getDomRef('selected');
    const tiles = this.#strip
      .getItems()
      .slice(first, last + 1)
      .map((item) => item.getDomRef()!);
    if (!wrapper || tiles.length === 0) {
      return;
    }
    this.first = first;
    this.last = last;
    tiles[0].before(wrapper);
    for (const tile of tiles) {
      tile.classList.add(SELECTED);
      wrapper.append(tile, tile.nextElementSibling!);
    }
  }

  /** Answers whether that changes the order of the tiles. */
  moveTo(delimiterIndex: number): boolean {
    const { first, last } = this;
    const strip = this.#strip;
    const items = strip.getItems();
    const isThere = delimiterIndex >= first && delimiterIndex <= last + 1;
    if (this.isEmpty() || isThere || delimiterIndex < 0 || delimiterIndex > items.length) {
      return false;
    }
    const focused = strip.getDomRef()!.querySelector<HTMLElement>(':focus');
    this.clear();

    const moved = items.slice(first, last + 1);
    let before: Element = strip._getDelimiters()[delimiterIndex];
    for (const tile of moved.map((item) => item.getDomRef()!)) {
      const delimiter = tile.nextElementSibling!;
      before.after(tile, delimiter);
      before = delimiter;
    }
    const place = delimiterIndex > last ? delimiterIndex - moved.length : delimiterIndex;
    strip._setOrder(items.toSpliced(first, moved.length).toSpliced(place, 0, ...moved));
    this.setRange(place, place + moved.length - 1);
    focused?.focus();
    return true;
  }

  /** -1 for what is no tile of the strip. */
  #findPlace(tile: Element): number {
    return this.#strip.getItems().findIndex((item) => item.getDomRef() === tile);
  }
}

export default TileSelection;

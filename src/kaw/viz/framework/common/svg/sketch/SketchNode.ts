/** The tree of a sketch, under the document's names. A text can only stand before a node's children. */
export class SketchNode {
  parentNode: this | null = null;
  firstChild: this | null = null;
  lastChild: this | null = null;
  previousSibling: this | null = null;
  nextSibling: this | null = null;

  protected _text = '';

  get parentElement(): this | null {
    return this.parentNode;
  }

  get firstElementChild(): this | null {
    return this.firstChild;
  }

  get nextElementSibling(): this | null {
    return this.nextSibling;
  }

  get children(): this[] {
    const children: this[] = [];
    for (let child = this.firstChild; child; child = child.nextSibling) {
      children.push(child);
    }
    return children;
  }

  get textContent(): string {
    // Its own text comes first, then that of the children in their order: "a" with children "b"
    // and "c" gives "abc".
    return this.children.reduce((text, child) => text + child.textContent, this._text);
  }

  set textContent(text: string) {
    // Each removal moves `firstChild` on, which ends the loop, and leaves the former child without
    // links into this tree.
    while (this.firstChild) {
      this.firstChild.remove();
    }
    this._text = String(text ?? '');
  }

  hasChildNodes(): boolean {
    return this.firstChild !== null || this._text !== '';
  }

  appendChild(child: this): this {
    return this.insertBefore(child, null);
  }

  append(...children: this[]): void {
    for (const child of children) {
      this.insertBefore(child, null);
    }
  }

  /** A child that stands elsewhere is moved. */
  insertBefore(child: this, next: this | null | undefined): this {
    // A child put before itself stays where it is; removing it first would clear the very links
    // that give its place.
    if (child !== next) {
      // This must come before the neighbours are read. With the row A, B, putting A before B would
      // otherwise find A as the previous sibling of B and link A to itself.
      child.remove();
      child.parentNode = this;
      this._link(next ? next.previousSibling : this.lastChild, child);
      this._link(child, next ?? null);
    }
    return child;
  }

  before(sibling: this): void {
    this.parentNode?.insertBefore(sibling, this);
  }

  replaceChild(child: this, former: this): this {
    former.before(child);
    return this.removeChild(former);
  }

  removeChild(child: this): this {
    child.remove();
    return child;
  }

  remove(): void {
    // The neighbours are joined while this node still knows them, and only then are its own links
    // cleared. A node without a parent has nothing to join.
    this.parentNode?._link(this.previousSibling, this.nextSibling);
    this.parentNode = this.previousSibling = this.nextSibling = null;
  }

  /** Makes two children neighbours; null stands for the start or the end of the row. */
  private _link(previous: this | null, next: this | null): void {
    // Must be called on the parent, since a null side moves that node's `firstChild` or
    // `lastChild`. With both null the row is empty.
    if (previous) {
      previous.nextSibling = next;
    } else {
      this.firstChild = next;
    }
    if (next) {
      next.previousSibling = previous;
    } else {
      this.lastChild = previous;
    }
  }
}

export default SketchNode;

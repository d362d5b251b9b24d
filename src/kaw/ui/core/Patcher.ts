/**
 * Brings an existing part of the document up to date with what a renderer writes. The renderer's
 * calls walk over the old nodes: a node that still fits stays and only its differences are written,
 * where none fits a new one goes in front, and what nobody wrote is removed when its parent is
 * closed. A new subtree is built aside and reaches the document in one piece.
 *
 * A call that fits no open element changes nothing: the fault of one renderer stays within its root.
 */
import longWords from '../dom/longWords.ts';
import parseMarkup from '../dom/parseMarkup.ts';
import PreservedContent from './rendering/PreservedContent.ts';

/** How far the start tag of the current element is: closed, or open on a new or an old element. */
type TagState = 0 | 1 | 2;
const CLOSED = 0;
const OPEN_NEW = 1;
const OPEN_OLD = 2;

const SVG = 'http://www.w3.org/2000/svg';
const XHTML = 'http://www.w3.org/1999/xhtml';

export class Patcher {
  /** The old root of the control, or a fragment when there is none. Empty between two passes. */
  _oRoot: Element | DocumentFragment | null = null;
  /** The node that the last call wrote or matched. */
  _oCurrent: Node | null = null;
  /** Where the current node lies or the next new one will go: ahead of the reference. */
  _oParent: Node | null = null;
  _oReference: Node | null = null;

  /** The outermost element of a new subtree, and the place that it will get. */
  _oNewElement: Element | null = null;
  _oNewParent: Node | null = null;
  _oNewReference: Node | null = null;

  /** The focused element, when it was moved: the document takes the focus from it. */
  _oMovedFocus: HTMLElement | null = null;

  _iTagOpenState: TagState = CLOSED;
  _sStyles = '';
  _sClasses = '';
  /** Attributes that the reused element had and that nobody has written yet. */
  _mAttributes: Record<string, string> = Object.create(null);

  setRootNode(root?: Element | null): void {
    if (this._oRoot) {
      this.reset();
    }
    this._oRoot = root ?? document.createDocumentFragment();
  }

  getRootNode(): Element | DocumentFragment | null {
    return this._oRoot;
  }

  getCurrentNode(): Node | null {
    return this._oCurrent;
  }

  /** The element that has lost the focus only because the pass has moved it. */
  getMovedFocus(): HTMLElement | null {
    return this._oMovedFocus;
  }

  isCreating(): boolean {
    return !!this._oNewElement;
  }

  reset(): void {
    Object.assign(this, new Patcher());
  }

  /** Makes an element the next node of the walk. Its content is not visited. */
  alignWithDom(element: Element, callback?: (element: Element) => Node | null | undefined): this {
    this._walkOnTree();

    const current = this._oCurrent as Element | null;
    if (current?.id !== element.id || element.parentNode !== this._oParent) {
      this._moveHere(element);
    }
    this._oCurrent = callback?.(element) ?? this._oCurrent;
    this._iTagOpenState = CLOSED;
    return this;
  }

  openStart(tagName: string, id?: string): this {
    this._walkOnTree();
    this._matchElement(id);
    this._matchNodeName(tagName);

    if (this._oCurrent) {
      this._iTagOpenState = OPEN_OLD;
      const element = this._oCurrent as Element;
      for (const name of element.getAttributeNames()) {
        this._mAttributes[name] = element.getAttribute(name)!;
      }
      if (id) {
        this.attr('id', id);
      }
    } else {
      this._iTagOpenState = OPEN_NEW;
      this._createElement(tagName, id);
    }
    return this;
  }

  voidStart(tagName: string, id?: string): this {
    return this.openStart(tagName, id);
  }

  attr(name: string, value: unknown): this {
    if (!this._iTagOpenState) {
      return this;
    }
    const text = String(value);
    if (name === 'style') {
      this._sStyles = text;
      return this;
    }

    const element = this._oCurrent as Element;
    if (this._iTagOpenState === OPEN_NEW) {
      element.setAttribute(name, text);
      return this;
    }
    // Elements of a page keep their attribute names in lower case, those of pictures as they are.
    const key = name in this._mAttributes ? name : name.toLowerCase();
    const oldText = this._mAttributes[key] ?? element.getAttribute(name);
    delete this._mAttributes[key];
    if (text !== oldText && !attributeHooks[name]?.(element, text)) {
      element.setAttribute(name, text);
    }
    return this;
  }

  /** What an attribute of the reused element was, unless this pass has written it already. */
  getOldAttribute(name: string): string | undefined {
    return this._mAttributes[name];
  }

  class(name: string): this {
    this._sClasses += this._sClasses ? ` ${name}` : name;
    return this;
  }

  style(name: string, value: string | number): this {
    this._sStyles += `${this._sStyles && ' '}${name}: ${value};`;
    return this;
  }

  openEnd(): this {
    if (!this._iTagOpenState) {
      return this;
    }
    if (this._sClasses) {
      this.attr('class', this._sClasses);
      this._sClasses = '';
    }
    if (this._sStyles) {
      this._writeStyles();
    }

    if (this._iTagOpenState === OPEN_OLD) {
      const element = this._oCurrent as Element;
      for (const name in this._mAttributes) {
        if (!attributeHooks[name]?.(element, null)) {
          element.removeAttribute(name);
        }
      }
      this._mAttributes = Object.create(null);
    }
    return this;
  }

  voidEnd(): this {
    this.openEnd();
    this._iTagOpenState = CLOSED;
    this._attachNewElement();
    return this;
  }

  text(text: string): this {
    this._walkOnTree();
    this._matchNodeName('#text');

    const current = this._oCurrent as Text | null;
    if (!current) {
      const node = document.createTextNode(text);
      this._oCurrent = this._oParent!.insertBefore(node, this._oReference);
    } else if (current.data !== text) {
      current.data = text;
    }
    this._iTagOpenState = CLOSED;
    return this;
  }

  close(_tagName?: string): this {
    if (this._iTagOpenState) {
      this._iTagOpenState = CLOSED;
      if (this._oCurrent!.lastChild) {
        this._oCurrent!.textContent = '';
      }
    } else {
      const lastWritten = this._oCurrent;
      const parent = lastWritten?.parentNode;
      if (!parent || parent === this._oRoot!.parentNode) {
        return this;
      }
      while (parent.lastChild !== lastWritten) {
        parent.lastChild!.remove();
      }
      this._oCurrent = parent;
    }
    this._attachNewElement();
    return this;
  }

  /**
   * Inserts markup at the current position. With an id, the old node that follows is removed when it
   * has that id: the markup replaces it. So empty markup with an id only takes the old node away.
   */
  unsafeHtml(markup: string, id?: string, callback?: (nodes: Node[]) => void): this {
    const current = this._oCurrent;
    let parent: Node | null;
    let next: Node | null;
    if (!current) {
      parent = this._oRoot!.parentNode ?? this._oRoot;
      next = parent === this._oRoot ? null : this._oRoot;
    } else if (this._iTagOpenState) {
      parent = current;
      next = current.firstChild;
    } else {
      parent = current.parentNode;
      next = current.nextSibling;
    }

    if (markup) {
      const content = parseMarkup(markup, parent!);
      longWords.breakBelow(content);
      const nodes = Array.from(content.childNodes);
      if (nodes.length > 0) {
        parent!.insertBefore(content, next);
        this._oCurrent = nodes.at(-1)!;
        this._iTagOpenState = CLOSED;
        callback?.(nodes);
      }
    }
    if (id && (next as Element | null)?.id === id) {
      (next as Element).remove();
    }
    return this;
  }

  /**
   * Removes the old root when the pass has put another element in its place. (Inside the root, such
   * nodes go when their parent is closed.)
   */
  removeReplacedRoot(): void {
    const root = this._oRoot;
    const current = this._oCurrent;
    if (current && root?.nodeType === Node.ELEMENT_NODE && isBefore(current, root)) {
      (root as Element).remove();
    }
  }

  /** Goes to the next old node: into the element whose start tag is open, else to the sibling. */
  _walkOnTree(): void {
    this._oReference = null;
    if (!this._oCurrent) {
      const isFragment = this._isFragment();
      this._oParent = isFragment ? this._oRoot : this._oRoot!.parentNode;
      this._oCurrent = isFragment ? null : this._oRoot;
    } else if (this._iTagOpenState) {
      this._oParent = this._oCurrent;
      this._oCurrent = this._oCurrent.firstChild;
    } else {
      this._oParent = this._oCurrent.parentNode;
      this._oCurrent = this._oCurrent.nextSibling;
    }
  }

  /**
   * An element that has the id is moved here from wherever it is, so it keeps its state. (Something new
   * takes no parts out of what is kept aside, though: that may come back as a whole.) An old node with
   * another id waits for its own turn, and so does the root of a control while an element
   * without id is written. The root of the pass stays in its place.
   */
  _matchElement(id: string | undefined): void {
    const current = this._oCurrent as Element | null;
    const isTopOfFragment = this._oParent === this._oRoot && this._isFragment();
    if (current === this._oRoot || isTopOfFragment || (id && current?.id === id)) {
      return;
    }

    const element = id ? document.getElementById(id) : null;
    const isFree = element && (current || !PreservedContent.isPartOfPreserved(element));
    if (isFree && !element.contains(this._oParent)) {
      if (element === this._oNewReference) {
        this._oNewReference = element.nextSibling;
      }
      this._moveHere(element);
    } else if (id ? current?.id : current?.hasAttribute?.('data-kaw-ui')) {
      this._oReference = current;
      this._oCurrent = null;
    }
  }

  /** The document takes the focus from what is moved, so those before such an element rather go behind it. */
  _moveHere(element: Element): void {
    const parent = this._oParent!;
    const current = this._oCurrent;
    const focused = document.activeElement;
    if (focused !== document.body && element.contains(focused)) {
      this._oMovedFocus = focused as HTMLElement;
      if (current && element.parentNode === parent && isBefore(current, element)) {
        while (isBefore(current, element)) {
          parent.insertBefore(element.previousSibling!, element.nextSibling);
        }
        this._oCurrent = element;
        return;
      }
    }
    this._oCurrent = parent.insertBefore(element, current);
  }

  /** A node of another kind stays behind the new one and is offered to the next call. */
  _matchNodeName(name: string): void {
    const current = this._oCurrent;
    if (current && current.nodeName.toLowerCase() !== name.toLowerCase()) {
      this._oReference = current;
      this._oCurrent = null;
    }
  }

  _createElement(tagName: string, id: string | undefined): void {
    const parent = this._oParent as Element;
    const element = createElement(tagName, parent);
    if (id) {
      // the attribute would take twice the time, and a long list has thousands of them
      element.id = id;
    }
    if (this._oNewElement) {
      parent.insertBefore(element, this._oReference);
    } else {
      this._oNewElement = element;
      this._oNewParent = parent;
      this._oNewReference = this._oReference;
    }
    this._oCurrent = element;
  }

  _attachNewElement(): void {
    if (this._oNewElement && this._oNewElement === this._oCurrent) {
      this._oNewParent!.insertBefore(this._oNewElement, this._oNewReference);
      this._oNewElement = this._oNewParent = this._oNewReference = null;
    }
  }

  /** The text is compared and not the parsed style, so unchanged styles are never written. */
  _writeStyles(): void {
    if (this._mAttributes.style !== this._sStyles) {
      (this._oCurrent as Element).setAttribute('style', this._sStyles);
    }
    delete this._mAttributes.style;
    this._sStyles = '';
  }

  _isFragment(): boolean {
    return this._oRoot!.nodeType === Node.DOCUMENT_FRAGMENT_NODE;
  }
}

function isBefore(node: Node, other: Node): boolean {
  return !!(other.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_PRECEDING);
}

/** Elements belong to the picture or page that their parent belongs to. */
function createElement(tagName: string, parent: Element): Element {
  if (tagName === 'svg') {
    return document.createElementNS(SVG, tagName);
  }
  const { namespaceURI, localName } = parent;
  return !namespaceURI || namespaceURI === XHTML || localName === 'foreignObject'
    ? document.createElement(tagName)
    : document.createElementNS(namespaceURI, tagName);
}

/**
 * Applies a changed attribute whose live value is a property of the element; the value is null when
 * the attribute goes away. Answers true when nothing is left to write.
 *
 * Once a user has typed or chosen, the attribute no longer shows. So the property follows each
 * change of the attribute; while a renderer writes the same value, the user's entry stays.
 */
// biome-ignore lint/suspicious/noExplicitAny: each attribute belongs to other elements
type AttributeHook = (element: any, value: string | null) => boolean;

const attributeHooks: Record<string, AttributeHook | undefined> = {
  value(element, value) {
    if (element.localName === 'input' && element.type !== 'file') {
      element.value = value ?? '';
    }
    return false;
  },
  checked(element, value) {
    if (element.localName === 'input') {
      element.checked = value !== null;
    }
    return false;
  },
  selected(element, value) {
    if (element.localName === 'option') {
      element.selected = value !== null;
    }
    return false;
  },
};

export default Patcher;

import ElementStyle from './ElementStyle.ts';
import type Manager from './Manager.ts';
import type { Compound } from './Selector.ts';
import Selector from './Selector.ts';
import type { Declarations } from './Sheet.ts';

type Chain = readonly Compound[];

/**
 * A module of a chart, or a part of one, as style rules see it before anything is drawn. Together they
 * form a tree like that of the drawn elements.
 */
export class StyledElement {
  private _modules: StyledElement[] = [];
  private readonly _parts: StyledElement[] = [];
  private readonly _parent?: StyledElement;
  private readonly _way: readonly Compound[];
  /** To whom the element belongs. */
  manager?: Manager;

  private readonly _default: ElementStyle;
  private readonly _user = new ElementStyle();
  private readonly _current: ElementStyle;
  /** By which rule each property was last set. */
  private readonly _setBy = new Map<string, { selector: Selector; important: boolean }>();

  constructor(
    parent?: StyledElement,
    way: readonly Compound[] = [],
    defaults?: Readonly<Record<string, string>>,
  ) {
    this._parent = parent;
    this._way = way;
    this._default = new ElementStyle(defaults);
    this._current = new ElementStyle(defaults);
  }

  /**
   * Adds an element: of a module by its classes, or of a part by its chain of classes, each link as
   * "v-a v-b". Without a node name or kind, a selector may call its node what it likes.
   */
  child(
    classes: string | readonly string[],
    nodeName?: string | null,
    kind?: string | null,
    defaults?: Readonly<Record<string, string>>,
  ): StyledElement {
    const links: Compound[] = [classes].flat().map((link) => ({ classes: link.split(' ') }));
    links.at(-1)!.nodeName = nodeName ?? kind ?? undefined;

    const child = new StyledElement(this, [...this._way, ...links], defaults);
    (typeof classes === 'string' ? this._modules : this._parts).push(child);
    return child;
  }

  styleManager(manager: Manager): void {
    this.manager = manager;
  }

  /** The matching elements below this one, outer ones first. */
  queryAll(selector: Selector | string): StyledElement[] {
    const found: StyledElement[] = [];
    this._collect(chainOf(selector), found);
    return found;
  }

  match(selector: Selector | string): boolean {
    return this._matches(chainOf(selector));
  }

  /** Takes the declarations of a rule, but for those that yield to an earlier one. */
  update(selector: Selector, declarations: Declarations): void {
    for (const [name, { value, important }] of Object.entries(declarations)) {
      const former = this._setBy.get(name);
      const holds =
        !former || (important === former.important ? selector.nlt(former.selector) : important);

      if (holds) {
        this._setBy.set(name, { selector, important });
        this._user[name] = value;
        this._current[name] = value;
      }
    }
  }

  /** The defaults with what rules have set over them. */
  currentStyle(): ElementStyle {
    return this._current;
  }

  userStyle(): ElementStyle {
    return this._user;
  }

  defaultStyle(): ElementStyle {
    return this._default;
  }

  /** Takes away the modules below this one; its own parts stay. */
  cleanChildren(): void {
    this._modules = [];
  }

  /** Whether rules no longer find it. */
  isRemoved(): boolean {
    return this._parent !== undefined && !this._parent._modules.includes(this);
  }

  destroy(): void {
    if (this._parent) {
      this._parent._modules = this._parent._modules.filter((sibling) => sibling !== this);
    }
  }

  /** A chart has hundreds of elements and as many rules, so this makes no lists on its way. */
  private _collect(chain: Chain, found: StyledElement[]): void {
    for (const part of this._parts) {
      if (part._matches(chain)) {
        found.push(part);
      }
    }
    for (const module of this._modules) {
      if (module._matches(chain)) {
        found.push(module);
      }
      module._collect(chain, found);
    }
  }

  private _matches(chain: Chain): boolean {
    let open = chain.length - 1;
    let place = this._way.length - 1;

    if (open < 0 || place < 0 || !fits(chain[open], this._way[place])) {
      return false;
    }
    for (; open >= 0 && place >= 0; place--) {
      if (fits(chain[open], this._way[place])) {
        open--;
      }
    }
    return open < 0;
  }
}

function chainOf(selector: Selector | string): Chain {
  return (typeof selector === 'string' ? new Selector(selector) : selector).chain;
}

function fits({ nodeName, classes }: Compound, element: Compound): boolean {
  return (
    classes.every((name) => element.classes.includes(name)) &&
    (!nodeName || !element.nodeName || nodeName === element.nodeName)
  );
}

export default StyledElement;

import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { Control } from '../ui/core/Control.ts';
import NavContainerRenderer from './NavContainerRenderer.ts';
import { PageStack } from './navContainer/PageStack.ts';
import transitions from './navContainer/transitions.ts';
import './library.ts';

/** Covers a container while its page is loading. */
export interface Placeholder {
  _load(): Promise<unknown>;
  show(container: Control): unknown;
  hide(): unknown;
}

const PAGE_CLASS = 'kawMNavItem';

/** Shows one of its pages at a time, and remembers the way back. The others are not rendered. */
export class NavContainer extends Control {
  static {
    const page = { type: 'kaw.ui.core.Control' };
    declareClass(this, 'kaw.m.NavContainer', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
          /**
           * After a navigation the focus goes into the page; on the way back, to where it was. A text
           * field doesn't get it where that opens an on-screen keyboard.
           */
          autoFocus: { type: 'boolean', defaultValue: true },
        },
        defaultAggregation: 'pages',
        aggregations: { pages: { ...page, multiple: true, singularName: 'page' } },
        associations: { initialPage: { ...page, multiple: false } },
        events: {
          afterNavigate: { parameters: { from: page, to: page, isBack: { type: 'boolean' } } },
        },
      },
      renderer: NavContainerRenderer,
    });
  }

  constructor(...args: Arguments<NavContainer>) {
    super(...args);
  }

  declare _stack: PageStack;
  declare _placeholder: Placeholder | undefined;

  override init(): void {
    this._stack = new PageStack(this);
  }

  override exit(): void {
    this._stack.destroy();
    this.hidePlaceholder();
  }

  // navigation; what is asked for during a transition waits for its end

  /** The transitions are "slide", "fade", "flip", "door" and, without an animation, "show". */
  to(page: Control | string, transition = 'slide'): this {
    this._stack.to(typeof page === 'string' ? page : page.getId(), transition);
    return this;
  }

  back(): this {
    this._stack.back();
    return this;
  }

  backToPage(id: string): this {
    this._stack.back(id);
    return this;
  }

  // pages

  getCurrentPage(): Control | undefined {
    return this._stack.getCurrent();
  }

  getPage(id: string | null | undefined): Control | undefined {
    return this.getPages().find((page) => page.getId() === id);
  }

  addPage(page: Control): this {
    return this.indexOfPage(page) < 0 ? this.insertPage(page, Number.POSITIVE_INFINITY) : this;
  }

  insertPage(page: Control, index: number): this {
    const current = this.getCurrentPage();
    this.insertAggregation('pages', page.addStyleClass(PAGE_CLASS), index, true);
    if (this.getCurrentPage() !== current && this.getDomRef()) {
      this.rerender();
    }
    return this;
  }

  removePage(given: Control | string | number): Control | null {
    const byId = typeof given === 'string' ? this.getPage(given) : given;
    const page = typeof byId === 'number' ? this.getPages()[byId] : byId;
    if (!page || this.indexOfPage(page) < 0) {
      return null;
    }
    const wasShown = page === this.getCurrentPage();
    this._stack.forget(page);
    this.removeAggregation('pages', page, !wasShown);
    return page.removeStyleClass(`${PAGE_CLASS} ${transitions.HIDDEN}`);
  }

  removeAllPages(): Control[] {
    return this.getPages().map((page) => this.removePage(page) ?? page);
  }

  destroyPages(): this {
    for (const page of this.removeAllPages()) {
      page.destroy();
    }
    return this;
  }

  // placeholder

  /** Nothing happens unless the module of placeholders is loaded and says that they are on. */
  showPlaceholder({ placeholder }: { placeholder?: Placeholder }): Promise<unknown> | undefined {
    const name: string = 'kaw/ui/core/Placeholder';
    if (!kaw.ui.require<{ isEnabled(): boolean }>(name)?.isEnabled()) {
      return undefined;
    }
    this.hidePlaceholder();
    this._placeholder = placeholder;
    const loading = placeholder?._load() ?? Promise.resolve();
    if (this.getDomRef()) {
      placeholder?.show(this);
    }
    return loading;
  }

  hidePlaceholder(): void {
    this._placeholder?.hide();
    this._placeholder = undefined;
  }

  // rendering

  override onAfterRendering(): void {
    this._placeholder?.show(this);
  }

  /** Changes of pages that are not shown cost nothing, and nor do those of any page inside a popup. */
  override invalidate(origin?: ManagedObject): void {
    if (origin instanceof Control) {
      const isHidden = this.indexOfPage(origin) >= 0 && origin !== this.getCurrentPage();
      if (origin === this || isHidden || this._isInsideAPopup()) {
        return;
      }
    }
    super.invalidate(origin);
  }

  _isInsideAPopup(): boolean {
    let ancestor = this.getParent();
    while (ancestor && !ancestor.isA(['kaw.m.Popover', 'kaw.m.Dialog'])) {
      ancestor = ancestor.getParent();
    }
    return !!ancestor;
  }
}

export default NavContainer;

/** The pages that the user has come through, the current one last, and the moves between them. */
import Log from '../../base/Log.ts';
import type { Control } from '../../ui/core/Control.ts';
import type { ScrollEnablement } from '../../ui/core/delegate/ScrollEnablement.ts';
import type { Element } from '../../ui/core/Element.ts';
import finishTypingBelow from '../../ui/core/element/finishTypingBelow.ts';
import Reference from '../../ui/core/popup/Reference.ts';
import { RenderManager } from '../../ui/core/RenderManager.ts';
import Focusable from '../../ui/dom/Focusable.ts';
import isScrolledOut from '../../ui/dom/isScrolledOut.ts';
import opensKeyboard from '../../ui/dom/opensKeyboard.ts';
import type { NavContainer } from '../NavContainer.ts';
import PopupInstances from '../PopupInstances.ts';
import animation from '../shared/animation.ts';
import transitions, { type Move } from './transitions.ts';

interface Visit {
  page: Control;
  /** The one that led here; going back plays it the other way round. */
  transition: string;
  /** The id of what had the focus when the page was left. */
  focusId?: string | undefined;
  /** The user had scrolled away from that. */
  isFocusOut?: boolean;
}

type Scrolling = Element & {
  getScrollDelegate?(origin: Element): ScrollEnablement | undefined;
};

export class PageStack {
  private readonly container: NavContainer;
  private visits: Visit[] = [];
  /** Moves that were asked for while a transition runs. */
  private readonly waiting: (() => void)[] = [];
  private running: { move: Move; stop(): void } | undefined;

  constructor(container: NavContainer) {
    this.container = container;
  }

  /** Until the first move, this is the initial page, else the first one. */
  getCurrent(): Control | undefined {
    const { container } = this;
    return (
      this.visits.at(-1)?.page ??
      container.getPage(container.getInitialPage()) ??
      container.getPages()[0]
    );
  }

  to(pageId: string, transition: string): void {
    this.whenAtRest(() => {
      const from = this.getCurrent();
      const to = this.container.getPage(pageId);
      if (!to || !from) {
        Log.warning(`${this.container} cannot navigate to "${pageId}": there is no such page.`);
      } else if (to !== from) {
        const left = this.visits.pop() ?? { page: from, transition };
        const focused = document.activeElement;
        const isFocusOut = !!focused && isScrolledOut(focused);
        this.visits.push({ ...left, focusId: focused?.id, isFocusOut }, { page: to, transition });
        this.move({ container: this.container, from, to, isBack: false }, transition);
      }
    });
  }

  /** Without an id, one page back. Nothing happens where the user is there, or has not been. */
  back(pageId?: string): void {
    this.whenAtRest(() => {
      if (pageId && pageId === this.getCurrent()?.getId()) {
        return;
      }
      const earlier = this.visits.slice(0, -1).map(({ page }) => page.getId());
      const index = pageId ? earlier.lastIndexOf(pageId) : earlier.length - 1;
      if (index >= 0) {
        const [{ page: from, transition }] = this.visits.splice(index + 1).reverse();
        const to = this.visits[index].page;
        this.move({ container: this.container, from, to, isBack: true }, transition);
      }
    });
  }

  /** A page that is left twice in a row by this counts once. */
  forget(page: Control): void {
    this.visits = this.visits
      .filter((visit) => visit.page !== page)
      .filter((visit, index, rest) => visit.page !== rest[index - 1]?.page);
  }

  destroy(): void {
    this.running?.stop();
    this.waiting.length = 0;
  }

  private whenAtRest(navigate: () => void): void {
    // nobody sees the end of a transition in a container that has left the page
    if (this.running && !this.container.getDomRef()) {
      this.running.stop();
      this.arrive(this.running.move);
    }
    if (this.running) {
      this.waiting.push(navigate);
    } else {
      navigate();
    }
  }

  /** What the user was asked on a page means nothing on the next one, but what was typed there counts. */
  private move(move: Move, transition: string): void {
    finishTypingBelow(move.from);
    PopupInstances.closeAllOf(move.from);
    const root = this.container.getDomRef();
    const isAnimated = !!root && animation.isOn() && transitions.isAnimated(transition);
    move.to.toggleStyleClass(transitions.HIDDEN, isAnimated);
    if (root && !root.contains(move.to.getDomRef())) {
      const manager = new RenderManager();
      manager.renderControl(move.to).flush(root, true, true).destroy();
    }
    if (isAnimated) {
      this.running = { move, stop: transitions.run(transition, move, () => this.arrive(move)) };
    } else {
      this.arrive(move);
    }
  }

  private arrive({ container, from, to, isBack }: Move): void {
    this.running = undefined;
    const page = to.getDomRef();
    // the user may have begun to type there while the pages were moving
    if (container.getAutoFocus() && !page?.contains(document.activeElement)) {
      const { focusId = '', isFocusOut } = this.visits.at(-1) ?? {};
      const former = document.getElementById(focusId);
      const target = page?.contains(former) ? former : Focusable.firstFocusableDomRef(page);
      // a page that is new begins at its top: a long list there must not come into view by itself, nor a
      // button below the fold be pressed by Enter unseen
      const isNew = target !== former;
      const isOut = !!target && isScrolledOut(target);
      const takesFocus = target && !opensKeyboard(target) && !(isNew && isOut);
      if (takesFocus) {
        // others may have added many entries before the row that was opened
        target.focus({ preventScroll: !isOut || isFocusOut });
      } else {
        keepFocusInPopup(container, from);
      }
    }
    if (from !== this.getCurrent() && from.getParent() === container) {
      if (isBack) {
        forgetScrolling(from);
      }
      from.addStyleClass(transitions.HIDDEN);
      new RenderManager().cleanupControlWithoutRendering(from);
      if (container.getDomRef()?.contains(from.getDomRef())) {
        from.getDomRef()?.remove();
      }
    }
    container.fireAfterNavigate({ from, to, isBack });
    while (!this.running && this.waiting.length > 0) {
      this.waiting.shift()?.();
    }
  }
}

export default PageStack;

/** What had the focus goes with its page. A popup around that would close then, or not hear of Escape. */
function keepFocusInPopup(container: Control, from: Control): void {
  const { activeElement } = document;
  const popup = container.getDomRef()?.closest<HTMLElement>(`[${Reference.POPUP_ATTRIBUTE}]`);
  if (!popup?.contains(activeElement) || from.getDomRef()?.contains(activeElement)) {
    popup?.focus({ preventScroll: true });
  }
}

/** What the user has gone back from begins at its top the next time, since it may show something else. */
function forgetScrolling(page: Control): void {
  for (const element of [page, ...page.findElements(true)] as Scrolling[]) {
    element.getScrollDelegate?.(element)?.scrollTo(0, 0);
  }
}

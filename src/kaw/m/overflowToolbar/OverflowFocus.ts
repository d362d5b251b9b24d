/**
 * Keeps the focus in an overflow toolbar through the renderings of a layout: with its child while that
 * stays, else with the overflow button.
 */
import type { Control } from '../../ui/core/Control.ts';
import Focusable from '../../ui/dom/Focusable.ts';
import type { OverflowToolbar } from '../OverflowToolbar.ts';

export class OverflowFocus {
  private readonly toolbar: OverflowToolbar;
  /** The child, or the overflow button, that is to have the focus. */
  private holder: Control | undefined;

  constructor(toolbar: OverflowToolbar) {
    this.toolbar = toolbar;
  }

  /**
   * Before the toolbar is invalidated, and before its overflow area closes: that hands the focus of a child
   * to the button, which doesn't count then.
   */
  preserve(): void {
    const focused = document.activeElement;
    const hasFocus = (control: Control) => !!control.getDomRef()?.contains(focused);
    const button = this.toolbar._getOverflowButton();
    const child = this.toolbar.getContent().find(hasFocus);
    if (child || (!this.holder && hasFocus(button))) {
      this.holder = child ?? button;
    }
  }

  /** After a layout that has come to rest. A focus that has gone elsewhere meanwhile stays there. */
  apply(): void {
    const { toolbar, holder } = this;
    if (!holder) {
      return;
    }
    const button = toolbar._getOverflowButton();
    const focused = document.activeElement;
    const scope = toolbar.getDomRef();
    // by the area, while that closes
    const isHandedOver = holder !== button && !!button.getDomRef()?.contains(focused);
    if (isHandedOver && !this.isShown(holder)) {
      return;
    }
    this.holder = undefined;
    if (scope && (!focused || focused === document.body || isHandedOver)) {
      const target = [holder, button].find((control) => this.isShown(control));
      (target ?? findLast(scope))?.focus();
    }
  }

  /**
   * A child can't hold the focus any longer: the next one that can takes it, else the overflow button.
   * Answers whether there was any.
   */
  passOn(lost: Control): boolean {
    const children = this.toolbar.getContent();
    const index = this.isShown(lost) ? children.indexOf(lost) : -1;
    const later = index < 0 ? [] : children.slice(index + 1);
    const button = this.toolbar._getOverflowButton();
    const scope = this.toolbar.getDomRef();

    const next = [...later, button].find(
      (control) => this.isShown(control) && Focusable.isTabbable(control.getFocusDomRef()),
    );
    // the button leaves when all children have room, and a dialog from there may still be open then
    const target = next ?? (lost === button && scope ? findLast(scope) : null);
    this.holder = undefined;
    target?.focus();
    return !!target;
  }

  private isShown(control: Control): boolean {
    return !!this.toolbar.getDomRef()?.contains(control.getDomRef());
  }
}

function findLast(scope: HTMLElement): HTMLElement | null {
  return Focusable.findTabbable(scope, { scope, forward: false }).element;
}

export default OverflowFocus;

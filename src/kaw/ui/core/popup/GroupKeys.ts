/** The keys that lead from one group of the page to the next, while the focus is in a popup. */
import jQuery from '../../dom/jQuery.ts';
import type { ControlEvent, WrappedEvent } from '../../events/ControlEvent.ts';
import F6Navigation from '../../events/F6Navigation.ts';
import type ContentRoot from './ContentRoot.ts';

export class GroupKeys {
  /** With "SCOPE" they stay inside the popup. */
  mode: string | null = null;

  private readonly _root: ContentRoot;
  private readonly _navigate = (event: WrappedEvent): void => this._onKey(event);

  constructor(root: ContentRoot) {
    this._root = root;
  }

  listen(): void {
    jQuery(this._root.get()!).on('keydown', this._navigate);
  }

  stop(): void {
    jQuery(this._root.get()!).off('keydown', this._navigate);
  }

  private _onKey(event: ControlEvent): void {
    const scope = this.mode === 'SCOPE' ? this._root.get() : null;
    F6Navigation.handleF6GroupNavigation(event, { scope });
  }
}

export default GroupKeys;

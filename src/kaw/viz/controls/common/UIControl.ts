import jQuery from '../../../ui/dom/jQuery.ts';
import EventDispatcher from './EventDispatcher.ts';
import type Event from './events/Event.ts';
import type { UIConfig } from './records.ts';
import className from './utils/className.ts';
import genUID from './utils/genUID.ts';

export interface Size {
  width?: number | null;
  height?: number | null;
}

/** A control of the authoring library: it occupies an element, and is no managed object. */
export class UIControl<Told extends Event = Event> extends EventDispatcher<Told> {
  static {
    className(this, 'kaw.viz.controls.common.UIControl');
  }

  declare __className: string;

  /** Null once the control is destroyed; the wrapped element stays usable. */
  _dom: HTMLElement | null;
  _dom$: JQuery<HTMLElement>;
  _uiConfig: UIConfig;
  _uid: string = genUID();

  constructor(element?: HTMLElement | JQuery<HTMLElement> | null, uiConfig?: UIConfig | null) {
    super();
    this._dom$ = jQuery(element as HTMLElement);
    this._dom = this._dom$[0] ?? null;
    this._uiConfig = uiConfig ?? {};
  }

  /** Sets the sides that are given. */
  size(): { width: number; height: number };
  size(size: Size): this;
  size(size?: Size) {
    const element$ = this._dom$;
    if (!size) {
      return { width: element$.width() ?? 0, height: element$.height() ?? 0 };
    }
    if (size.width !== null && size.width !== undefined) {
      element$.width(size.width);
    }
    if (size.height !== null && size.height !== undefined) {
      element$.height(size.height);
    }
    this._validateSize();
    return this;
  }

  /** Hook: lay out the parts for the control's new size. */
  _validateSize(): void {}

  visible(isVisible: unknown): this {
    this._dom$.css('visibility', isVisible ? 'visible' : 'hidden');
    return this;
  }

  hide(): this {
    this._dom$.hide();
    return this;
  }

  show(): this {
    this._dom$.show();
    return this;
  }

  destroy(): void {
    // with data and listeners goes what lets elements be dragged or dropped on
    jQuery.cleanData(this._dom$.find('*').addBack().toArray());
    this._dom$.empty();
    this._dom = null;
  }
}
export default UIControl;

/**
 * Follows the focus of the document at the level of controls: tells a control that the focus has
 * left it, for another one or for nothing, and puts the focus back after its control was written anew.
 * There is one focus handler; it is the value of this module.
 */
import Log from '../../base/Log.ts';
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';
import { type EventHandler, EventProvider } from '../base/EventProvider.ts';
import whenReady from '../dom/_ready.ts';
import containsOrEquals from '../dom/containsOrEquals.ts';
import Focusable from '../dom/Focusable.ts';
import createEvent from '../events/ControlEvent.ts';
import { Element as ControlElement, type FocusInfo } from './Element.ts';
import focusedElement from './element/focusedElement.ts';
import isWithin from './element/isWithin.ts';
import Reference from './popup/Reference.ts';

/** The focus state of a control. */
export interface ControlFocusInfo {
  id: string;
  /** Empty once the control is destroyed: another one may take over under the same id. */
  control: ControlElement | null;
  /** What the control itself knows; it gets this back with `applyFocusInfo`. */
  info: FocusInfo;
  /** Class name of the control. */
  type: string;
  /** The element that takes the focus of the control. */
  focusref: Element | null;
  /** Taken before the control was patched in place. */
  patching?: boolean;
  /** The focused element has left the page, and its control may come back. */
  preserved?: boolean;
}

interface FocusEventEntry {
  type: 'focus' | 'blur';
  controlId: string | undefined;
}

const EXTEND = 'extendFocusInfo';

class FocusHandler extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.FocusHandler');
  }

  /** The control that has the focus. */
  declare oCurrent: string | undefined;
  /** The control that has lost the focus and has not been told yet. */
  declare oLast: string | undefined;
  declare aEventQueue: FocusEventEntry[];
  declare oLastFocusedControlInfo: ControlFocusInfo | null;
  declare oPatchingControlFocusInfo: ControlFocusInfo | null;
  declare fnEventHandler: (event: Event) => void;
  /** Its listeners may change a focus info that is about to be applied. */
  declare _extenders: EventProvider;
  declare _extensionData: { info?: FocusInfo };

  constructor() {
    super();
    this.aEventQueue = [];
    this.oLastFocusedControlInfo = null;
    this.oPatchingControlFocusInfo = null;
    this._extenders = new EventProvider();
    this._extensionData = {};
    this.fnEventHandler = this.onEvent.bind(this);

    whenReady().then(() => {
      document.body.addEventListener('focus', this.fnEventHandler, true);
      document.body.addEventListener('blur', this.fnEventHandler, true);
    });
  }

  /** The focus state of a control, by default of the one that has the focus. */
  getControlFocusInfo(controlId?: string): ControlFocusInfo | null {
    const control = controlId ? ControlElement.getElementById(controlId) : focusedElement();
    return control
      ? {
          id: control.getId(),
          control,
          info: control.getFocusInfo(),
          type: control.getMetadata().getName(),
          focusref: control.getFocusDomRef(),
        }
      : null;
  }

  /** Notes the focus if it lies inside an element that is about to be patched. */
  storePatchingControlFocusInfo(root: Element): void {
    const info = containsOrEquals(root, document.activeElement) ? this.getControlFocusInfo() : null;
    if (info) {
      info.patching = true;
      // it stays in its place, and so does somebody who has scrolled away from it
      info.info.preventScroll = true;
    }
    this.oPatchingControlFocusInfo = info;
  }

  getPatchingControlFocusInfo(): ControlFocusInfo | null {
    return this.oPatchingControlFocusInfo;
  }

  /**
   * Gives the focus back to a control that was written anew, or created anew under the same id. A
   * control that still has its element is left alone, unless it was patched. Without a record, the
   * control that had the focus last gets it, provided that nobody else has it.
   */
  restoreFocus(given?: ControlFocusInfo | null): void {
    const { activeElement, body } = document;
    const isFree = !activeElement || activeElement === body;
    const record = given ?? (isFree ? this.oLastFocusedControlInfo : null);
    if (!record) {
      return;
    }
    const control = ControlElement.getElementById(record.id);
    if (control && !control.getFocusDomRef()) {
      // It may be on its way to another parent, which is yet to be rendered.
      record.preserved = true;
      this.oLastFocusedControlInfo = record;
    }
    if (!control || !isApplicable(record, control, !!given)) {
      Log.debug(`Apply focus info of control ${record.id} not possible`, null, COMPONENT);
      return;
    }

    Log.debug(`Apply focus info of control ${record.id}`, null, COMPONENT);
    record.control = control;
    this.oLastFocusedControlInfo = record;
    delete record.patching;
    delete record.preserved;
    this._extensionData.info = record.info;
    try {
      this._extenders.fireEvent(EXTEND, { domRef: control.getDomRef() });
      control.applyFocusInfo(this._extensionData.info);
    } finally {
      delete this._extensionData.info;
    }
  }

  /** To an element that has lost it by moving in the document. Its control may know where the caret was. */
  giveBack(element: HTMLElement): void {
    const control = focusedElement(element);
    if (control?.getFocusDomRef() === element) {
      control.applyFocusInfo({ preventScroll: true });
    } else {
      element.focus({ preventScroll: true });
    }
  }

  /**
   * What had the focus is no longer shown, as the content of a tab that has gone. Only a popup takes it: the
   * next keys may still be meant for a field there, and would change another one, or press a button.
   */
  replaceLost(rendered: Element): void {
    if (document.activeElement === document.body) {
      focusPopupAround(rendered);
    }
  }

  /** Whether a control gets the focus because it had it before its rendering. */
  get isRestoring(): boolean {
    return !!this._extensionData.info;
  }

  /**
   * Takes the focus from the control that has it, and gives it to no successor of that. The popup around
   * it has the focus then: it goes on hearing keys, and doesn't close as if the user had left.
   */
  release(): void {
    const focused = document.activeElement as HTMLElement | null;
    if (!focusPopupAround(focused)) {
      focused?.blur();
    }
    this.oLastFocusedControlInfo = null;
  }

  /**
   * Before a focus info is applied, the callback gets an event with the parameter "domRef", the root
   * of the control, and a record whose member `info` it may change.
   */
  addFocusInfoExtender(callback: EventHandler, listener?: object | null): void {
    this._extenders.attachEvent(EXTEND, this._extensionData, callback, listener);
  }

  removeFocusInfoExtender(callback: EventHandler, listener?: object | null): void {
    this._extenders.detachEvent(EXTEND, callback, listener);
  }

  /**
   * An element is about to be moved into the preserve area, or removed while its control is written
   * elsewhere. If it has the focus, the control gets that back when it is rendered.
   */
  trackFocusForPreservedElement(element: Element): void {
    const info = this.oLastFocusedControlInfo;
    if (info && containsOrEquals(element, document.activeElement)) {
      info.preserved = true;
      // It may come back as the same element, yet without the focus.
      info.focusref = null;
    }
  }

  /** An element is being destroyed. Its focus state waits for a successor with the same id. */
  updateFocusInfo(element: ControlElement): void {
    for (const info of [this.oLastFocusedControlInfo, this.oPatchingControlFocusInfo]) {
      if (info?.control === element) {
        info.control = null;
        info.focusref = null;
      }
    }
  }

  /** Takes a focus or blur event of the document. */
  onEvent(event: Event): void {
    const target = event.target as Element;
    Log.debug(
      `Event ${event.type} reached Focus Handler (target: ${target} ${target?.id ?? ''})`,
      null,
      COMPONENT,
    );
    const type = event.type === 'focus' || event.type === 'focusin' ? 'focus' : 'blur';
    this.aEventQueue.push({ type, controlId: ControlElement.closestTo(target)?.getId() });
    if (this.aEventQueue.length === 1) {
      this._processEvent();
    }
    if (type === 'blur' && !(event as FocusEvent).relatedTarget) {
      Promise.resolve().then(() => this._leaveForNothing(target));
    }
  }

  /**
   * The user has pressed a place that takes no focus, or has left the page by Tab. This is told before
   * the press arrives, and after the end of a rendering that takes the focus away and gives it back.
   * Somebody who only turns to another window comes back to the same field.
   */
  _leaveForNothing(blurred: Element): void {
    const { activeElement } = document;
    if (activeElement !== blurred && !ControlElement.closestTo(activeElement)) {
      this.oCurrent = undefined;
      this._leaveLast(null);
    }
  }

  /**
   * A tap reaches the controls before it moves the focus. The field that the user leaves by it is told
   * first, so that a button finds saved what was typed.
   */
  leaveByTap(target: Element): void {
    const field = focusedElement();
    const tapped = ControlElement.closestTo(target);
    if (field?._finishTyping && !(tapped && isWithin(tapped, field))) {
      dispatchFocusLeave(field.getId(), null);
    }
  }

  /** A handler may move the focus: what this causes is processed after its own event. */
  _processEvent(): void {
    const { type, controlId } = this.aEventQueue[0];
    try {
      if (type === 'focus') {
        this._onFocus(controlId);
      } else {
        this.oLast = controlId ?? this.oLast;
      }
    } finally {
      this.aEventQueue.shift();
      if (this.aEventQueue.length > 0) {
        this._processEvent();
      }
    }
  }

  _onFocus(controlId: string | undefined): void {
    this.oCurrent = controlId;
    const info = controlId ? this.getControlFocusInfo(controlId) : null;
    if (info) {
      this.oLastFocusedControlInfo = info;
      Log.debug(`Store focus info of control ${controlId}`, null, COMPONENT);
    }
    this._leaveLast(info, controlId);
  }

  _leaveLast(related: ControlFocusInfo | null, nextId?: string): void {
    const lastId = this.oLast;
    this.oLast = undefined;
    if (lastId && lastId !== nextId) {
      dispatchFocusLeave(lastId, related);
    }
  }
}

const COMPONENT = 'kaw.ui.core.FocusHandler';

/** Answers whether there is one that can take it. */
function focusPopupAround(node: Element | null): boolean {
  const popup = node?.closest<HTMLElement>(`[${Reference.POPUP_ATTRIBUTE}]`);
  const canFocus = Focusable.isFocusable(popup);
  if (canFocus) {
    popup!.focus({ preventScroll: true });
  }
  return canFocus;
}

function isApplicable(record: ControlFocusInfo, control: ControlElement, given: boolean): boolean {
  const focusRef = control.getFocusDomRef();
  if (!focusRef || !record.info || control.getMetadata().getName() !== record.type) {
    return false;
  }
  const isRenewed = focusRef !== record.focusref;
  return (
    !!record.patching || (isRenewed && (given || control !== record.control || !!record.preserved))
  );
}

function dispatchFocusLeave(lastId: string, related: ControlFocusInfo | null): void {
  const control = ControlElement.getElementById(lastId);
  const target = control?.getDomRef() ?? undefined;
  if (!control || !kaw.ui.require('kaw/ui/core/UIArea')) {
    return;
  }
  const event = createEvent('kawfocusleave', {
    target,
    relatedControlId: related?.id ?? null,
    relatedControlFocusInfo: related?.info ?? null,
  });

  const StaticArea = kaw.ui.require('kaw/ui/core/StaticArea');
  const area =
    control.getUIArea() ?? (StaticArea?.contains(target) ? StaticArea.getUIArea() : undefined);
  area?._handleEvent(event);
}

const focusHandler = new FocusHandler();

export default focusHandler;

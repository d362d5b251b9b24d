/**
 * A managed object that lives in the document: it is found by its id, handles the events of its
 * nodes, carries data for others and passes the focus on when it can't hold it any more.
 */
import future from '../../base/future.ts';
import accessorsOf from '../base/metadata/accessorsOf.ts';
import './library.ts';
import { declareClass } from '../base/declareClass.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import jQuery from '../dom/jQuery.ts';
import createEvent, { type ControlEvent } from '../events/ControlEvent.ts';
import type { EventHandlers } from '../events/EventHandlers.ts';
import heldKey from '../events/heldKey.ts';
import type { Context } from '../model/Context.ts';
import type { Model } from '../model/Model.ts';
import enforceNoReturnValue from '../util/_enforceNoReturnValue.ts';
import type { Control } from './Control.ts';
import { ElementMetadata } from './ElementMetadata.ts';
import ElementRegistry from './ElementRegistry.ts';
import EnabledPropagator from './EnabledPropagator.ts';
import closePopupsBelow from './element/closePopupsBelow.ts';
import draggedElement from './element/draggedElement.ts';
import finishTypingBelow from './element/finishTypingBelow.ts';
import elementFocus from './element/focus.ts';
import focusedElement from './element/focusedElement.ts';
import focusOwner from './element/focusOwner.ts';
import formerContext from './element/formerContext.ts';
import isWithin from './element/isWithin.ts';
import releaseNode from './element/releaseNode.ts';
import FocusMode, { type FocusModeValue } from './FocusMode.ts';
import type { UIArea } from './UIArea.ts';

/** An object with handlers named "on" followed by the event type. */
export interface EventDelegate extends EventHandlers {
  onBeforeRendering?(event: ControlEvent): void;
  onAfterRendering?(event: ControlEvent): void;
  onThemeChanged?(event: ControlEvent): void;
  /** Its handlers don't depend on rendering: the element may be skipped. */
  canSkipRendering?: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: handlers of any event
  [handler: string]: any;
}

export interface DelegateRecord {
  oDelegate: EventDelegate;
  /** Receiver of the handlers: true for the element, absent for the delegate itself. */
  vThis?: object | true;
  /** Copies of the element get the delegate too. */
  bClone?: boolean;
}

export interface FocusInfo {
  id?: string;
  preventScroll?: boolean;
  /** An element of this list had the focus, and its entry is gone. */
  ofLostEntry?: boolean;
  [detail: string]: unknown;
}

export interface FocusFailEvent extends ControlEvent {
  mode?: FocusModeValue;
  /** The focus must not go to anything in here. */
  _skipArea?: globalThis.Element | null;
}

/** An event as `_handleEvent` needs it; the framework makes small ones itself. */
type HandledEvent = Pick<ControlEvent, 'type'> & Partial<ControlEvent>;

/** Properties by which a field goes from under its user once they are false. */
const ENDING_TYPING = new Set(['enabled', 'editable', 'visible']);

export interface Element extends EventHandlers {
  getMetadata(): ElementMetadata;
  /** Hooks for the time that the owner component is kept alive without being shown. */
  onOwnerActivation?(): void;
  onOwnerDeactivation?(): void;
}

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the interface narrows and adds hooks
export class Element extends ManagedObject {
  declare static getMetadata: () => ElementMetadata;

  static {
    declareClass(
      this,
      'kaw.ui.core.Element',
      {
        metadata: {
          abstract: true,
          stereotype: 'element',
          library: 'kaw.ui.core',
          aggregations: {
            tooltip: { type: 'kaw.ui.core.TooltipBase', altTypes: ['string'], multiple: false },
            customData: { type: 'kaw.ui.core.CustomData', singularName: 'customData' },
            layoutData: { type: 'kaw.ui.core.LayoutData', multiple: false },
            dependents: { type: 'kaw.ui.core.Element', singularName: 'dependent' },
            dragDropConfig: {
              type: 'kaw.ui.core.dnd.DragDropBase',
              singularName: 'dragDropConfig',
            },
          },
          associations: { fieldHelpDisplay: { type: 'kaw.ui.core.Element' } },
        },
        renderer: null,
      },
      ElementMetadata,
    );
  }

  /** Run before the element's own handlers. */
  declare aBeforeDelegates: DelegateRecord[];
  /** Run after the element's own handlers. */
  declare aDelegates: DelegateRecord[];

  static registry = ElementRegistry;

  /** Who knows the class names it, as with `querySelector`; nothing checks it. */
  static getElementById<Found extends Element = Element>(
    id: string | null | undefined,
  ): Found | undefined {
    return id ? (ElementRegistry.get(id) as Found | undefined) : undefined;
  }

  /** The element that has the focus. */
  static getActiveElement<Found extends Element = Element>(): Found | undefined {
    return focusedElement() as Found | undefined;
  }

  /**
   * The element to which a node belongs, or the first node that a selector finds. With
   * `includeRelated` also nodes that only refer to their element, as those of popups do.
   */
  static closestTo<Found extends Element = Element>(
    nodeOrSelector: globalThis.Element | string | null | undefined,
    includeRelated?: boolean,
  ): Found | undefined {
    const node = toNode(nodeOrSelector);
    const owner = node?.closest(
      includeRelated ? '[data-kaw-ui],[data-kaw-ui-related]' : '[data-kaw-ui]',
    );
    const relatedId = includeRelated && owner?.getAttribute('data-kaw-ui-related');
    return Element.getElementById(relatedId || owner?.id);
  }

  /** Called on the element that has lost the focus: somebody around it shall take it. */
  static fireFocusFail(
    this: Element,
    mode: FocusModeValue,
    givenParent?: ManagedObject | null,
    skipArea?: globalThis.Element | null,
  ): void {
    let parent: (ManagedObject & Partial<Pick<Element, '_handleEvent'>>) | null | undefined =
      givenParent ?? this.getParent();
    while (parent && !parent._handleEvent) {
      parent = parent.getParent?.();
    }
    parent?._handleEvent?.(
      createEvent('focusfail', { srcControl: this, mode, _skipArea: skipArea ?? null }),
    );
  }

  /** The focus may come back to a new element with the same id. */
  static _updateFocusInfo(element: Element): void {
    kaw.ui.require('kaw/ui/core/FocusHandler')?.updateFocusInfo(element);
  }

  override _initState(id: string | null | undefined): void {
    super._initState(id);
    this.aBeforeDelegates = [];
    this.aDelegates = [];
  }

  override register(): void {
    ElementRegistry.register(this);
  }

  override deregister(): void {
    ElementRegistry.deregister(this);
  }

  override loosen(): void {
    ElementRegistry.loosen(this);
  }

  // document

  /** The root node, or with a suffix the node of that part. */
  getDomRef(suffix?: string): HTMLElement | null {
    return document.getElementById(this.getId(suffix));
  }

  /** The same, wrapped. */
  $(suffix?: string): JQuery<HTMLElement> {
    const node = this.getDomRef(suffix);
    return node ? jQuery(node) : jQuery();
  }

  /** The root of the rendered tree to which this element belongs. */
  getUIArea(): UIArea | null {
    return this.oParent
      ? ((this.oParent as { getUIArea?(): UIArea | null }).getUIArea?.() ?? null)
      : null;
  }

  /** Whether the element takes part in rendering. */
  isActive(): boolean {
    return !!this.getUIArea();
  }

  findElements(recursive?: boolean, filter?: (element: Element) => boolean): Element[] {
    const accept = typeof filter === 'function' ? filter : () => true;
    return this.findAggregatedObjects(
      recursive,
      (object) => object instanceof Element && accept(object),
    ) as Element[];
  }

  // events

  /**
   * Runs the handlers for an event: delegates, the element's own, more delegates. Each of them can
   * keep the event from the rest.
   */
  _handleEvent(event: HandledEvent): void {
    const handlerName = `on${event.type}`;

    this._runDelegates(this.aBeforeDelegates, handlerName, event);
    if (event.isImmediateHandlerPropagationStopped?.()) {
      return;
    }
    const handler = accessorsOf(this)[handlerName];
    if (handler) {
      const result = handler.call(this, event);
      if (event._bNoReturnValue) {
        enforceNoReturnValue(result, { name: handlerName, component: this.getId() });
      }
    }
    this._runDelegates(this.aDelegates, handlerName, event);
  }

  /** Thousands of texts have none for their rendering, and an event takes longer to make than to handle. */
  _hasHandler(name: string): boolean {
    return name in this || this.aBeforeDelegates.length > 0 || this.aDelegates.length > 0;
  }

  _runDelegates(records: DelegateRecord[], handlerName: string, event: HandledEvent): void {
    // delegates may come and go meanwhile
    const stable = records.length > 1 ? records.slice() : records;
    for (const { oDelegate, vThis } of stable) {
      if (event.isImmediateHandlerPropagationStopped?.()) {
        return;
      }
      oDelegate[handlerName]?.call(vThis === true ? this : (vThis ?? oDelegate), event);
    }
  }

  /** The handlers run after the element's own, with the receiver or else on the delegate itself. */
  addEventDelegate(delegate: EventDelegate, receiver?: object): this {
    return this.addDelegate(delegate, false, receiver, true);
  }

  removeEventDelegate(delegate: EventDelegate, receiver?: object): this {
    return this.removeDelegate(delegate, receiver);
  }

  addDelegate(
    delegate: EventDelegate | null | undefined,
    callBefore?: boolean,
    receiver?: object,
    clone?: boolean,
  ): this {
    if (delegate) {
      const vThis = receiver === this || receiver;
      // what a class adds on creation, it adds to each copy too
      const bClone = !!clone && !this._bIsBeingCreated;
      const record: DelegateRecord = { oDelegate: delegate, vThis, bClone };
      (callBefore ? this.aBeforeDelegates : this.aDelegates).push(record);
      this._updateRenderMarker();
    }
    return this;
  }

  /** Removes every record of the delegate; with a receiver, only those with that receiver. */
  removeDelegate(delegate: EventDelegate | null | undefined, receiver?: object): this {
    const vThis = receiver === this || receiver;
    const isOther = (record: DelegateRecord) =>
      record.oDelegate !== delegate || (vThis !== undefined && record.vThis !== vThis);

    this.aBeforeDelegates = this.aBeforeDelegates.filter(isOther);
    this.aDelegates = this.aDelegates.filter(isOther);
    this._updateRenderMarker();
    return this;
  }

  /** Whether a delegate may take part in rendering, so that the element can't be skipped. */
  hasRenderingDelegate(): boolean {
    const takesPart = ({ oDelegate }: DelegateRecord) => !oDelegate.canSkipRendering;
    return this.aBeforeDelegates.some(takesPart) || this.aDelegates.some(takesPart);
  }

  _updateRenderMarker(): void {
    if ((this as { bOutput?: unknown }).bOutput === true) {
      kaw.ui.require('kaw/ui/core/RenderManager')?.canSkipRendering(this as unknown as Control, 1);
    }
  }

  // properties

  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    // a locked field saves nothing, also when the user leaves it, and nobody leaves one that has gone
    if (value === false && ENDING_TYPING.has(name) && this.getProperty(name)) {
      if (this._isTypedInto()) {
        elementFocus.cutShort();
      }
      finishTypingBelow(this);
    }
    if (suppressInvalidate || (name !== 'enabled' && name !== 'visible')) {
      return super.setProperty(name, value, suppressInvalidate);
    }

    const before = this.getProperty(name);
    super.setProperty(name, value);
    if (name === 'enabled') {
      if (this.getProperty(name) !== before) {
        EnabledPropagator.updateDescendants(this);
      }
    } else if (!this.getProperty(name) && containsFocus(this)) {
      Element.fireFocusFail.call(this, FocusMode.RENDERING_PENDING);
    }
    return this;
  }

  getTooltip_AsString(): string | undefined {
    const tooltip = this.getAggregation('tooltip');
    return (typeof tooltip === 'string' ? tooltip : tooltip?.getText?.()) || undefined;
  }

  /**
   * Custom data: without arguments a record of all values, with a key its value (else null), with a
   * value sets it, with null removes it. `writeToDom` also writes it to the document.
   */
  // biome-ignore lint/suspicious/noExplicitAny: custom data can hold anything
  data(): Record<string, any>;
  // biome-ignore lint/suspicious/noExplicitAny: custom data can hold anything
  data(key: string): any;
  data(values: Record<string, unknown>): this;
  data(key: string, value: unknown, writeToDom?: boolean): this;
  // biome-ignore lint/suspicious/noExplicitAny: custom data can hold anything
  data(...args: any[]): any {
    const [key, value, writeToDom] = args;
    const entries = this.getCustomData();
    if (args.length === 0) {
      return Object.fromEntries(entries.map((entry) => [entry.getKey(), entry.getValue()]));
    }
    const isMap = args.length === 1 && key !== null && typeof key === 'object';
    if (args.length === 1 && !isMap) {
      return entries.find((entry) => entry.getKey() === key)?.getValue() ?? null;
    }

    if (this.bIsDestroyed && (isMap || value !== null)) {
      future.errorThrows(`Cannot create custom data on an already destroyed element '${this}'`);
      return this;
    }
    const values: [string, unknown][] = isMap ? Object.entries(key) : [[key, value]];
    for (const [name, entry] of values) {
      this._setCustomData(name, entry, writeToDom);
    }
    return this;
  }

  /** Data that only scripts read doesn't show, so nothing is rendered for it. */
  _setCustomData(key: string, value: unknown, writeToDom?: boolean): void {
    const existing = this.getCustomData().find((entry) => entry.getKey() === key);
    if (value === null) {
      this.removeAggregation('customData', existing, !existing?.getWriteToDom())?.destroy();
    } else if (existing) {
      existing.setWriteToDom(writeToDom ?? existing.getWriteToDom());
      existing.setValue(value);
    } else {
      const CustomDataClass = kaw.ui.requireSync('kaw/ui/core/CustomData');
      const entry = new CustomDataClass();
      entry.setKey(key).setValue(value).setWriteToDom(writeToDom);
      this.addAggregation('customData', entry, !writeToDom);
    }
  }

  // dependents belong to the element, which doesn't show them: nothing is rendered for them

  addDependent(dependent: Element): this {
    return this.addAggregation('dependents', dependent, true);
  }

  insertDependent(dependent: Element, index: number): this {
    return this.insertAggregation('dependents', dependent, index, true);
  }

  removeDependent(dependent: Element | string | number): unknown {
    return this.removeAggregation('dependents', dependent, true);
  }

  removeAllDependents(): unknown[] {
    return this.removeAllAggregation('dependents', true);
  }

  destroyDependents(): this {
    return this.destroyAggregation('dependents', true);
  }

  // focus

  /** Of fields: commits what the user has typed so far. */
  _finishTyping?(): void;
  /** Of fields: takes that back. */
  _dropTyping?(): void;
  /** Of fields: whether there is any. */
  _isEdited?(): boolean;
  /** Of fields: whether what the user is typing is for the entry of this context. */
  _isTypedFor?(context: Context | null | undefined): boolean;
  /** Of fields: knows where that entry is. */
  declare _typedEntry?: { findAround(shown: Context, model?: Model): Context | undefined };
  /**
   * Of rows whose entry is gone: whether the next key is meant for the one that takes its place. So it is
   * for who has pressed a button there that removes the entry, until others remove the next one.
   */
  _passesFocusOn(): boolean {
    return heldKey.takePress(focusOwner.get());
  }

  override _isTypedInto(): boolean {
    const field = focusedElement();
    return !!field?._isEdited?.() && isWithin(field, this);
  }

  override _findTypedEntry(modelName?: string, model?: Model): Context | undefined {
    const context = this.getBindingContext(modelName);
    const isTyped = !!context && this._isTypedInto();
    return isTyped ? focusedElement()?._typedEntry?.findAround(context, model) : undefined;
  }

  override _hasEnteredField(): boolean {
    const field = focusedElement();
    const isWritable = !!field?._finishTyping && !field.getFocusDomRef()?.matches(':read-only');
    return isWritable && isWithin(field, this);
  }

  override _endTyping(modelName?: string, isEntryGone?: boolean): void {
    const hadField = finishTypingBelow(this, modelName);
    // an Enter that was meant for this entry would open the next one
    if (hadField || (isEntryGone && !this._passesFocusOn())) {
      focusOwner.release(this);
    }
    if (isEntryGone) {
      closePopupsBelow(this);
      draggedElement.release(this);
    }
  }

  /** What the user is typing belongs to the record that the field shows until now. */
  override _announceContext(modelName?: string, skipObjectBinding?: boolean): void {
    const next = this.getBindingContext(modelName);
    const isNext = (context?: Context | null) => !!context && context.getPath() === next?.getPath();
    // a part of the record stays in view with it
    const isOther = (shown: Context | null | undefined, field: Element) =>
      !!shown &&
      !isNext(shown) &&
      !isNext(formerContext(this, field, modelName)) &&
      !field._isTypedFor?.(next);
    finishTypingBelow(this, modelName, isOther);
    super._announceContext(modelName, skipObjectBinding);
  }

  /** The binding may take the data of that record along when it ends. Else the text may be for the next one, too. */
  override unbindObject(modelName?: string, keepContexts?: boolean): this {
    const binding = this.getObjectBinding(modelName);
    const isKept = keepContexts && binding?.isA('kaw.ui.model.ClientContextBinding');
    if (binding && !isKept && !this._bIsBeingDestroyed) {
      // a record that is still to come takes the text, too
      const isComing = binding.getBoundContext() === null;
      finishTypingBelow(this, modelName, (shown) => isComing || !!shown);
    }
    return super.unbindObject(modelName, keepContexts);
  }

  /** The children end with the binding: what the user is typing into one is saved while its record can still be had. */
  override unbindAggregation(name: string, keepChildren?: boolean): this {
    const child = !keepChildren && this.mBindingInfos[name] && this._findFocusedChild(name);
    if (child) {
      finishTypingBelow(child as Element, this.mBindingInfos[name].model);
    }
    return super.unbindAggregation(name, keepChildren);
  }

  override _findFocusedChild(aggregationName: string): ManagedObject | undefined {
    for (const element of [...focusOwner.getElements(), draggedElement.get()]) {
      let child: ManagedObject | null | undefined = element;
      while (
        child &&
        !(child.getParent() === this && child.sParentAggregationName === aggregationName)
      ) {
        child = child.getParent();
      }
      if (child) {
        return child;
      }
    }
    return undefined;
  }

  /** The node that takes the focus. */
  getFocusDomRef(): HTMLElement | null {
    return this.getDomRef();
  }

  /** What `applyFocusInfo` needs to restore the focus after a rendering. */
  getFocusInfo(): FocusInfo {
    return { id: this.getId() };
  }

  applyFocusInfo(info?: FocusInfo): this {
    this.focus(info);
    return this;
  }

  /** Takes the focus, or where that is impossible has somebody near take it. */
  focus(options: FocusOptions = {}): void {
    const node = this.getFocusDomRef();
    if (!node) {
      return;
    }
    if (elementFocus.canTakeFocus(node)) {
      elementFocus.give(node, options);
    } else if (this.getDomRef() && !containsFocus(this)) {
      Element.fireFocusFail.call(this, FocusMode.DEFAULT);
    }
  }

  /** Whether `focus` would succeed, and the user could see it. */
  isFocusable(): boolean {
    const node = this.getFocusDomRef();
    return !!node && elementFocus.isWithinReach(node) && elementFocus.canTakeFocus(node);
  }

  /** Moves the focus from an element that is about to go to one near it. */
  onfocusfail(event: FocusFailEvent): void {
    const { srcControl: lost, _skipArea: area, mode } = event;
    elementFocus.passOn({ lost, area, element: this, mode });
  }

  override _beforeRemoval(removed: unknown, suppressInvalidate?: boolean | string): void {
    const isSilent = suppressInvalidate || this._bIsBeingDestroyed;
    if (isSilent || document.activeElement === document.body) {
      return;
    }

    const elements = [removed]
      .flat()
      .filter((child): child is Element => child instanceof Element && !child._bIsMoving);
    const focused = elements.filter(containsFocus).at(-1);
    if (focused) {
      // its node stays until this element is rendered
      const skipArea = Array.isArray(removed) ? nodeAround(elements) : null;
      Element.fireFocusFail.call(focused, FocusMode.RENDERING_PENDING, this, skipArea);
    }
  }

  // copies and end

  override clone(...args: Parameters<ManagedObject['clone']>): this {
    const copy = super.clone(...args);
    copy.aBeforeDelegates.push(...this.aBeforeDelegates.filter((record) => record.bClone));
    copy.aDelegates.push(...this.aDelegates.filter((record) => record.bClone));
    return copy;
  }

  override destroy(suppressInvalidate?: boolean | string): void {
    if (this._bIsBeingDestroyed) {
      return;
    }
    const shownBy = this.sParentAggregationName === 'dependents' ? null : this.getParent<Element>();
    Element._updateFocusInfo(this);
    super.destroy(suppressInvalidate);
    releaseNode(this, suppressInvalidate, shownBy);
  }
}
export default Element;

function containsFocus(element: Element): boolean {
  return !!element.getDomRef()?.contains(document.activeElement);
}

/** The nearest node that contains those of all elements. */
function nodeAround(elements: Element[]): globalThis.Element | null {
  const nodes = elements.map((element) => element.getDomRef()).filter((node) => node !== null);
  let around = nodes[0]?.parentElement ?? null;
  while (around && !nodes.every((node) => around!.contains(node))) {
    around = around.parentElement;
  }
  return around;
}

function toNode(
  nodeOrSelector: globalThis.Element | string | null | undefined,
): globalThis.Element | null | undefined {
  if (nodeOrSelector === null || nodeOrSelector === undefined) {
    return undefined;
  }
  if (typeof nodeOrSelector === 'string') {
    return document.querySelector(nodeOrSelector);
  }
  if ((nodeOrSelector as { jquery?: string }).jquery) {
    future.errorThrows(
      'Do not call Element.closestTo() with jQuery object as parameter. ' +
        'The parameter should be either a DOM element or a CSS selector.',
    );
    return (nodeOrSelector as unknown as JQuery)[0];
  }
  if (nodeOrSelector.nodeType === Node.ELEMENT_NODE) {
    return nodeOrSelector;
  }
  throw new TypeError(
    `Element.closestTo accepts either a DOM element or a CSS selector string as parameter, but not '${nodeOrSelector}'`,
  );
}

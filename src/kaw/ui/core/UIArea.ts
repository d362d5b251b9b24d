/**
 * Connects a tree of controls to one element of the document, its root node. It collects what has
 * changed in its controls until the next rendering, and takes the events of the document to them.
 */
import assert from '../../base/assert.ts';
import Log from '../../base/Log.ts';
import attempt from '../../base/util/attempt.ts';
import uid from '../../base/util/uid.ts';
import { declareClass } from '../base/declareClass.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import type { Child } from '../base/managed/ObjectWithChildren.ts';
import type { PropagatedProperties } from '../base/managed/ObjectWithModels.ts';
import jQuery from '../dom/jQuery.ts';
import type { ControlEvent, WrappedEvent } from '../events/ControlEvent.ts';
import ControlEvents from '../events/ControlEvents.ts';
import Gestures from '../events/Gestures.ts';
import heldKey from '../events/heldKey.ts';
import Keys from '../events/KeyCodeTable.ts';
import Interaction from '../performance/trace/Interaction.ts';
import ActivityTracker from './ActivityTracker.ts';
import type { Control } from './Control.ts';
import { Element as ControlElement } from './Element.ts';
import RenderingScheduler from './RenderingScheduler.ts';
import { RenderManager } from './RenderManager.ts';
import PreservedContent from './rendering/PreservedContent.ts';
import RenderState from './rendering/RenderState.ts';
import UIAreaRegistry from './UIAreaRegistry.ts';
import type { UIComponent } from './UIComponent.ts';
import bubbleEvent from './uiArea/bubbleEvent.ts';
import contentOrder from './uiArea/contentOrder.ts';
import refusesInput from './uiArea/refusesInput.ts';

/** What the UI areas know of the core. */
export interface CoreOfUIAreas {
  oModels?: PropagatedProperties['oModels'];
  _handleControlEvent?(event: ControlEvent, areaId: string): void;
}

export type EventProcessor = (event: ControlEvent) => void;

const COMPONENT = 'kaw.ui.core.UIArea';
const AREA_MARK = 'data-kaw-ui-area';

const EVENTS = [...ControlEvents.events, ...Gestures.events];
const STEP_STARTERS = new Set(['mousedown', 'touchstart', 'click', 'keydown', 'keypress', 'drop']);
const FREQUENT_EVENTS = new Set([
  'mouseover',
  'mouseout',
  'mousemove',
  'dragover',
  'touchmove',
  'scroll',
]);

export class UIArea extends ManagedObject {
  static {
    declareClass(this, 'kaw.ui.core.UIArea', {
      metadata: {
        library: 'kaw.ui.core',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          dependents: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'dependent' },
        },
      },
    });
  }

  static registry = UIAreaRegistry;

  static _core: CoreOfUIAreas | undefined;
  /** Renders the controls of all UI areas. */
  static _renderManager: RenderManager | undefined;

  /** Called with every event, before and after the controls get it. */
  static aEventPreProcessors: EventProcessor[] = [];
  static aEventPostProcessors: EventProcessor[] = [];

  /** The control that holds the focus, as far as field groups are concerned. */
  static _oFieldGroupControl: Control | undefined;
  static _iFieldGroupDelayTimer: number | undefined;
  static _iFieldGroupTriggerDelay: number | undefined;
  static _oFieldGroupValidationKey = {
    keyCode: Keys.ENTER as number,
    shiftKey: false,
    altKey: false,
    ctrlKey: false,
  };

  declare oRootNode: HTMLElement | null;
  /** Nothing was rendered yet: what the page shows in the root stands in until then. */
  declare bInitial: boolean;
  /** The controls get no events. */
  declare bLocked: boolean;
  declare bNeedsRerendering: boolean;
  /** The area itself has changed: the next run renders its whole content. */
  declare bRenderSelf: boolean;
  declare mInvalidatedControls: Record<string, true>;
  /** Controls whose subtree collects its changes, each with the ids collected so far. */
  declare mSuppressedControls: Record<string, Set<string>>;
  declare iSuppressedControlsLength: number;

  /** The records of the run that is under way; a control leaves when it has been rendered. */
  declare _mRendering: Record<string, true>;
  /** Ids of children that have left: what they had in the root goes with the next run. */
  declare _aFormerIds: string[];
  /** Ids of controls whose last rendering broke off: some of what they contain is missing. */
  declare _brokenOff: Set<string>;

  /** The UI area of an element, made when there is none yet. */
  static create(elementOrId: HTMLElement | string): UIArea {
    assert(
      typeof elementOrId === 'string' || typeof elementOrId === 'object',
      'vDomRef must be a string or object',
    );
    if (!elementOrId) {
      throw new Error('vDomRef must not be null');
    }
    const element = getElement(elementOrId);
    element.id ||= uid();

    const existing = UIAreaRegistry.get(element.id);
    if (existing) {
      existing._setRootNode(element);
      return existing;
    }
    const area = new UIArea(element.id);
    area._setRootNode(element);
    const models = UIArea._core?.oModels;
    if (models && Object.keys(models).length > 0) {
      const properties = {
        oModels: { ...models },
        oBindingContexts: {},
        aPropagationListeners: [],
      };
      area._propagateProperties(true, area, properties, true);
    }
    return area;
  }

  /** Renders one control again, in its place. */
  static rerenderControl(control: Control): void {
    const old = RenderState.getElementInPage(control);
    const parent = old?.parentElement;
    if (!old || !parent) {
      control.getUIArea()?._onControlRendered(control);
      Log.info(
        `Couldn't rerender '${control.getId()}', as its DOM location couldn't be determined`,
      );
      // parents may leave out what is invisible: they have to hear when that ends
      if (!old && (control.bOutput === 'invisible' || !control.getVisible())) {
        RenderState.leaveOut(control);
        control.invalidate();
      }
      return;
    }

    const area = control.getUIArea();
    Log.debug(
      `Rerender Control '${control.getId()}'${area ? '' : ' (using a temp. RenderManager)'}`,
    );
    renderInto(parent, control, area ? UIArea._getRenderManager() : new RenderManager());
  }

  static setCore(core: CoreOfUIAreas): void {
    UIArea._core = core;
  }

  static _getRenderManager(): RenderManager {
    UIArea._renderManager ??= new RenderManager();
    return UIArea._renderManager;
  }

  override init(): void {
    this.oRootNode = null;
    this.bInitial = true;
    this.bLocked = false;
    this.mSuppressedControls = Object.create(null);
    this.iSuppressedControlsLength = 0;
    this._mRendering = Object.create(null);
    this._brokenOff = new Set();
    this._clearRecords();
  }

  override destroy(suppressInvalidate?: boolean | string): void {
    // No run will clear away what the content leaves in the document.
    super.destroy(suppressInvalidate || true);
    this._setRootNode(null);
  }

  getUIArea(): this {
    return this;
  }

  getRootNode(): HTMLElement | null {
    return this.oRootNode;
  }

  /** Binds the area to another element; it takes over that element's id. */
  _setRootNode(root: HTMLElement | null): void {
    if (root === this.oRootNode) {
      return;
    }
    assert(
      !root || (root.nodeType === Node.ELEMENT_NODE && !root.hasAttribute(AREA_MARK)),
      'UIArea root node must be a DOMElement',
    );
    if (this.oRootNode) {
      this._ondetach();
    }
    UIAreaRegistry.deregister(this);
    this.oRootNode = root;
    if (root) {
      this.sId = root.id;
      UIAreaRegistry.register(this);
      this._onattach();
      if (this.getContent().length > 0) {
        this.invalidate();
      }
    }
  }

  _onattach(): void {
    this.oRootNode!.setAttribute(AREA_MARK, this.getId());
    jQuery(this.oRootNode!).on(EVENTS.join(' '), this, dispatch);
  }

  _ondetach(): void {
    this.oRootNode!.removeAttribute(AREA_MARK);
    jQuery(this.oRootNode!).off(EVENTS.join(' '), dispatch);
  }

  /** The whole content has to be rendered again. */
  override invalidate(): void {
    this.addInvalidatedControl(this);
  }

  /** A new control is rendered on its own: those that are there already stay as they are. */
  override _adopt(name: string, child: Child): void {
    super._adopt(name, child);
    if (name === 'content' && !this.isInvalidateSuppressed()) {
      RenderState.markChanged(child);
      this.addInvalidatedControl(child);
    }
  }

  override _beforeRemoval(removed: Child, suppressInvalidate?: boolean | string): void {
    if (!suppressInvalidate && !this.isInvalidateSuppressed()) {
      this._aFormerIds.push(...[removed].flat().map((child) => child.getId()));
      RenderingScheduler.invalidateUIArea(this);
      this.bNeedsRerendering = true;
    }
  }

  /** The two hooks above have noted what children that come and go need. */
  override _invalidateUnlessSuppressed(): this {
    return this;
  }

  /** Notes that a control, or the area itself, has to be rendered in the next run. */
  addInvalidatedControl(control: Control | this): void {
    if (!this.bNeedsRerendering) {
      RenderingScheduler.invalidateUIArea(this);
    }
    this.bRenderSelf ||= control === this;
    const id = this._findBrokenOff(control as Control) ?? control.getId();
    if (this.mInvalidatedControls[id]) {
      return;
    }
    const collector = this.iSuppressedControlsLength > 0 && this._findCollector(control as Control);
    if (collector) {
      collector.add(id);
    } else {
      this.mInvalidatedControls[id] = true;
      this.bNeedsRerendering = true;
    }
  }

  /** Holds back the changes in a control and everything below it. Answers whether that is new. */
  suppressInvalidationFor(control: Control): boolean {
    assertControl(control);
    const id = control.getId();
    if (this.mSuppressedControls[id]) {
      return false;
    }
    this.mSuppressedControls[id] = new Set();
    this.iSuppressedControlsLength += 1;
    return true;
  }

  /** Lets the changes through that were held back. */
  resumeInvalidationFor(control: Control): void {
    assertControl(control);
    const id = control.getId();
    const collected = this.mSuppressedControls[id];
    if (!collected) {
      throw new Error(`The invalidation has not yet been suppressed for ${control}`);
    }
    delete this.mSuppressedControls[id];
    this.iSuppressedControlsLength -= 1;
    for (const collectedId of collected) {
      const element = ControlElement.getElementById(collectedId);
      if (element) {
        this.addInvalidatedControl(element as Control);
      }
    }
  }

  /** Renders what was recorded. Called by the scheduler. */
  rerender(): void {
    // What the hooks of the rendered controls change is recorded for the next run.
    const { oRootNode: root, bRenderSelf, mInvalidatedControls, _aFormerIds } = this;
    this._clearRecords();
    if (!root) {
      return;
    }
    const content = this.getContent();
    const isFirst = this.bInitial && content.length > 0;
    if (isFirst) {
      this.bInitial = false;
      clearStandIn(root);
    }
    // what popups show of the content stands elsewhere, so that its own records count beside the whole
    this._mRendering = mInvalidatedControls;
    if (bRenderSelf || isFirst) {
      Object.assign(this._mRendering, recordOf(content));
    }
    contentOrder.arrange(root, content, this._mRendering);
    this._renderRecorded(bRenderSelf);
    this._mRendering = Object.create(null);
    contentOrder.removeFormer(root, _aFormerIds, this.getContent());

    // Nobody tells when a part of the page is gone for good.
    const isInUse = this.getContent().length > 0 || this.getDependents().length > 0;
    if (!isInUse && !root.isConnected) {
      this.destroy();
    }
  }

  /** A control has been rendered, whoever asked for it. */
  _onControlRendered(control: Control): void {
    const id = control.getId();
    delete this.mInvalidatedControls[id];
    delete this._mRendering[id];
    this._brokenOff.delete(id);
  }

  /** Takes an event of the document to the control in which it arose, and on to those around it. */
  _handleEvent(event: ControlEvent): void {
    // a selection starts in a text node
    const { target } = event;
    const control = ControlElement.closestTo(
      target?.nodeType === Node.TEXT_NODE ? target.parentElement : target,
    );
    ActivityTracker.refresh();
    if (!control || event.isMarked('delayedMouseEvent')) {
      return;
    }
    if (refusesInput(event, control)) {
      // the browser follows no link either
      if (event.type === 'click') {
        event.preventDefault();
      }
      return;
    }
    if (heldKey.isAstray(event, control)) {
      event.preventDefault();
      return;
    }
    if (event.type === 'keydown' && event.which === Keys.TAB) {
      catchUp(control);
      // as the row that a key before has deleted
      if (control.isDestroyed()) {
        return;
      }
    }
    const handledBy = event.getMark('handledByUIArea');
    if (handledBy && handledBy !== this.getId()) {
      event.setMark('firstUIArea', false);
      return;
    }
    event.setMark('firstUIArea', true);
    event.srcControl = control;

    // The browser's own menu stays reachable.
    const isBrowserMenu = event.shiftKey && event.altKey && (event.ctrlKey || event.metaKey);
    if (event.type === 'contextmenu' && isBrowserMenu) {
      Log.info(
        'Suppressed forwarding the contextmenu event as control event because CTRL+SHIFT+ALT is pressed!',
      );
      return;
    }

    for (const process of UIArea.aEventPreProcessors) {
      process(event);
    }
    UIArea._core?._handleControlEvent?.(event, this.getId());
    if (!this.bLocked) {
      this._dispatchToControls(event, control);
    }
  }

  /** Has the controls handle an event, and marks it as done for the areas around this one. */
  _dispatchToControls(event: ControlEvent, control: ControlElement): void {
    const isStep = Interaction.getActive() && STEP_STARTERS.has(event.type);
    if (isStep) {
      Interaction.notifyEventStart(event);
    }
    let isGroupDone = false;
    bubbleEvent(event, control, this.oRootNode, (element) => {
      // in a text of several lines the Enter key only begins a new one
      isGroupDone =
        isGroupDone ||
        event.isMarked('enterKeyConsumedAsContent') ||
        this._handleGroupChange(event, element);
    });
    for (const process of UIArea.aEventPostProcessors) {
      process(event);
    }
    if (isStep) {
      Interaction.notifyEventEnd(event);
    }

    event.currentTarget = this.oRootNode!;
    event.setMark('handledByUIArea', this.getId());
    if (event.isPropagationStopped()) {
      Log.debug(`'${event.type}' propagation has been stopped`, null, COMPONENT);
    }
    if (!FREQUENT_EVENTS.has(event.type)) {
      Log.debug(`Event fired: '${event.type}' on ${control}`, null, COMPONENT);
    }
  }

  /** Keeps track of field groups. Answers whether the event has to do with them. */
  _handleGroupChange(event: ControlEvent, element: ControlElement): boolean {
    if (event.type === 'focusin' || event.type === 'focusout') {
      const next =
        event.type === 'focusin' ? element : ControlElement.closestTo(document.activeElement);
      clearTimeout(UIArea._iFieldGroupDelayTimer);
      UIArea._iFieldGroupDelayTimer = window.setTimeout(() => {
        UIArea._iFieldGroupDelayTimer = undefined;
        this.setFieldGroupControl(next?.isDestroyed() ? null : next);
      }, 0);
      return true;
    }

    const key = UIArea._oFieldGroupValidationKey;
    const isValidationKey =
      event.type === 'keyup' &&
      event.keyCode === key.keyCode &&
      event.shiftKey === key.shiftKey &&
      event.altKey === key.altKey &&
      event.ctrlKey === key.ctrlKey;
    const control = UIArea._oFieldGroupControl;
    if (!isValidationKey || !control) {
      return false;
    }
    clearTimeout(UIArea._iFieldGroupTriggerDelay);
    UIArea._iFieldGroupTriggerDelay = undefined;
    const ids = control._getFieldGroupIds();
    if (ids.length > 0) {
      control.triggerValidateFieldGroup(ids);
    }
    return true;
  }

  getFieldGroupControl(): Control | undefined {
    return UIArea._oFieldGroupControl;
  }

  /** The control that held the focus validates the groups that the new one doesn't belong to. */
  setFieldGroupControl(element: ManagedObject | null | undefined): void {
    let next = element;
    while (next && !next.isA('kaw.ui.core.Control')) {
      next = next.getParent();
    }
    const control = next as Control | undefined;
    const current = UIArea._oFieldGroupControl;
    if (control === current) {
      return;
    }
    const newIds = control?._getFieldGroupIds() ?? [];
    const left = current?._getFieldGroupIds().filter((id) => !newIds.includes(id)) ?? [];
    if (left.length > 0) {
      current!.triggerValidateFieldGroup(left);
    }
    UIArea._oFieldGroupControl = control ?? undefined;
  }

  _clearRecords(): void {
    this.bNeedsRerendering = false;
    this.bRenderSelf = false;
    this.mInvalidatedControls = Object.create(null);
    this._aFormerIds = [];
  }

  /** What has changed may be what made the rendering around it fail, so all of that gets a new try. */
  _findBrokenOff(control: Control): string | undefined {
    let outermost: string | undefined;
    if (this._brokenOff.size > 0) {
      for (let object: ManagedObject | null = control; object; object = object.getParent()) {
        outermost = this._brokenOff.has(object.getId()) ? object.getId() : outermost;
      }
    }
    return outermost;
  }

  /** The collection of the nearest ancestor that holds back changes. */
  _findCollector(control: Control): Set<string> | undefined {
    for (let object: ManagedObject | null = control; object; object = object.getParent()) {
      const collector = this.mSuppressedControls[object.getId()];
      if (collector) {
        return collector;
      }
    }
    return undefined;
  }

  /**
   * Renders the recorded controls from the outside in: most of those inside another one are done by
   * then. What is left was passed over by its parent and is rendered on its own. With `complete`,
   * unchanged controls are rendered, too.
   */
  _renderRecorded(complete: boolean): void {
    const recorded = Object.keys(this._mRendering)
      .map((id) => ControlElement.getElementById(id) as Control | undefined)
      .filter((control) => !!control);
    // a dialog has opened with them, and its form may have left out what is hidden now
    for (const control of recorded) {
      const area = control._bNeedsRendering ? control.getUIArea() : null;
      if (area !== this) {
        area?.addInvalidatedControl(control);
      }
    }
    const controls = recorded
      .filter((control) => control.getUIArea() === this)
      .map((control) => ({ control, depth: getDepth(control) }))
      .sort((first, second) => first.depth - second.depth);
    for (const { control } of controls) {
      const id = control.getId();
      if (this._mRendering[id]) {
        const render = () => this._renderOne(control, complete);
        const isDone = attempt(render, `Rendering of ${control} failed`, COMPONENT);
        // the hooks after a rendering may fail, too, but by then all is there
        if (!isDone && control._bNeedsRendering) {
          const others = [...this._brokenOff].filter((other) =>
            ControlElement.getElementById(other),
          );
          this._brokenOff = new Set([...others, id]);
        }
      }
    }
  }

  _renderOne(control: Control, complete: boolean): void {
    if (control.sParentAggregationName === 'content' && control.getParent() === this) {
      renderInto(this.oRootNode!, control, UIArea._getRenderManager(), complete);
    } else {
      UIArea.rerenderControl(control);
    }
  }
}

function dispatch(event: WrappedEvent): void {
  const area: UIArea = event.data;
  Gestures.handle(event, (each) => area._handleEvent(each));
}

function getElement(elementOrId: HTMLElement | string): HTMLElement {
  if (typeof elementOrId !== 'string') {
    return elementOrId;
  }
  const element = document.getElementById(elementOrId);
  if (!element) {
    throw new Error(
      `DOM element with ID '${elementOrId}' not found in page, but application tries to insert content.`,
    );
  }
  return element;
}

function recordOf(objects: ManagedObject[]): Record<string, true> {
  const record: Record<string, true> = Object.create(null);
  for (const object of objects) {
    record[object.getId()] = true;
  }
  return record;
}

/**
 * What a root shows before its first control comes only stands in for that. A page, with places for
 * several areas, stays as it is.
 */
function clearStandIn(root: Element): void {
  const hasAreas = root.firstElementChild && root.querySelector(`[${AREA_MARK}]`);

  if (root !== document.body && !hasAreas) {
    PreservedContent.preserveContent(root);
    root.replaceChildren();
  }
}

function assertControl(control: unknown): void {
  if (!(control as Control | null)?.isA?.('kaw.ui.core.Control')) {
    throw new TypeError('Invalid parameter: oControl must be Control instance.');
  }
}

/** A component stands in its container, which is no parent of it. */
function getDepth(object: ManagedObject): number {
  const outer = object.getParent() ?? (object as Partial<UIComponent>).oContainer;
  return outer ? getDepth(outer) + 1 : 0;
}

/** What must survive the rendering is brought to safety first. */
function renderInto(
  parent: Element,
  control: Control,
  renderManager: RenderManager,
  complete = false,
): void {
  const old = RenderState.getElementInPage(control);
  if (old) {
    PreservedContent.preserveContent(old, true, false, control);
  }
  RenderState.markChanged(control);
  renderManager.render(control, parent, complete);
}

/**
 * Has the document follow the keys before this one. Where a page is busy, the Tab key would pass the field that a tick
 * has just shown, and what is typed then went elsewhere.
 */
function catchUp(control: ControlElement): void {
  for (const model of Object.values(control._getPropertiesToPropagate().oModels)) {
    if (model.sUpdateTimer !== undefined) {
      model.checkUpdate();
    }
  }
  RenderingScheduler.renderNow();
}

export default UIArea;

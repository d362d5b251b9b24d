/**
 * The base of everything that users see: an element with a renderer. A control knows whether it is
 * in the document and has changed since, and tells its UI area, which renders it again.
 */
import future from '../../base/future.ts';
import { declareClass } from '../base/declareClass.ts';
import type { ManagedObject } from '../base/ManagedObject.ts';
import type { CloneOptions } from '../base/managed/cloneObject.ts';
import jQuery from '../dom/jQuery.ts';
import type { ControlEvent } from '../events/ControlEvent.ts';
import Interaction from '../performance/trace/Interaction.ts';
import type { BlockState } from './BlockLayerUtils.ts';
import BusyIndicatorUtils from './BusyIndicatorUtils.ts';
import { Element } from './Element.ts';
import InvisibleRenderer from './InvisibleRenderer.ts';
import type { RendererObject } from './Renderer.ts';
import PreservedContent from './rendering/PreservedContent.ts';
import RenderState from './rendering/RenderState.ts';
import StaticArea from './StaticArea.ts';
import { UIArea } from './UIArea.ts';

export type BrowserEventHandler = (event: ControlEvent) => void;

/** An event bound to the control's root element. It stays bound when that is rendered anew. */
export interface BrowserEventBinding {
  sEventType: string;
  /** As the caller gave it. */
  fnHandler: BrowserEventHandler;
  /** Receiver of the handler. */
  oListener: object;
  /** What is bound to the root element. */
  fnProxy: (event: object) => void;
  /** Copies of the control get the handler too. */
  bClone: boolean;
}

/** What screen readers say about a control that is part of another one. */
export interface AccessibilityInfo {
  role?: string;
  type?: string;
  description?: string;
  focusable?: boolean;
  enabled?: boolean;
  editable?: boolean;
  readonly?: boolean;
  required?: boolean;
  children?: Control[];
}

export type Placement = 'first' | 'last' | 'only' | number;

export class Control extends Element {
  static {
    declareClass(this, 'kaw.ui.core.Control', {
      metadata: {
        stereotype: 'control',
        abstract: true,
        library: 'kaw.ui.core',
        properties: {
          busy: { type: 'boolean', defaultValue: false },
          /** Milliseconds; 0 or less shows the indicator at once. */
          busyIndicatorDelay: { type: 'int', defaultValue: 1000 },
          busyIndicatorSize: { type: 'kaw.ui.core.BusyIndicatorSize', defaultValue: 'Medium' },
          visible: { type: 'boolean', group: 'Appearance', defaultValue: true },
          blocked: { type: 'boolean', defaultValue: false },
          fieldGroupIds: { type: 'string[]', defaultValue: [] },
        },
        events: {
          /** The focus has left the field groups with these ids. */
          validateFieldGroup: {
            enableEventBubbling: true,
            parameters: { fieldGroupIds: { type: 'string[]' } },
          },
        },
      },
      renderer: null,
    });
    // Settings may change a control before its own constructor goes on.
    Object.assign(this.prototype, {
      bOutput: false,
      _bNeedsRendering: false,
      _bRenderingPhase: false,
      _bOnBeforeRenderingPhase: false,
    });
  }

  /** What the last rendering wrote: content, nothing, or an invisible placeholder. */
  declare bOutput: boolean | 'invisible';
  declare _bNeedsRendering: boolean;
  declare _bRenderingPhase: boolean;
  /** Changes count as part of the rendering that follows. */
  declare _bOnBeforeRenderingPhase: boolean;
  declare _kawui_bInAfterRenderingPhase: true | undefined;
  declare aBindParameters: BrowserEventBinding[] | undefined;

  /**
   * Style classes that the application has added, as a list and as a set. Controls that share both
   * objects have the same ones.
   */
  declare aCustomStyleClasses: string[] | undefined;
  declare mCustomStyleClassMap: Record<string, true> | undefined;

  /** Suffix of the part that the busy indicator covers; the whole control by default. */
  declare _sBusySection: string | undefined;
  declare _sBlockSection: string | undefined;
  declare _oBlockState: BlockState | undefined;
  declare _oBusyBlockState: BlockState | undefined;
  declare _busyIndicatorDelayedCallId: number | undefined;
  /** The indicator was there before the control was rendered again. */
  declare _bBusyIndicatorShown: boolean;

  /** Before the control is written; changes made here are part of the same rendering. */
  onBeforeRendering?(event: ControlEvent): void;
  /** Whenever the control has been written and is in the document. */
  onAfterRendering?(event: ControlEvent): void;
  /** After the theme has changed, while the control is in the document. */
  onThemeChanged?(event: ControlEvent): void;

  getRenderer(): RendererObject | undefined {
    return this.getMetadata().getRenderer() as RendererObject | undefined;
  }

  /** Id of the element that a label points to. */
  getIdForLabel(): string {
    return this.getId();
  }

  /** Null when there is nothing to say. */
  getAccessibilityInfo(): AccessibilityInfo | null {
    return null;
  }

  /**
   * Has the control rendered again, together with everything else that changes in the same task. One
   * that was never rendered passes this on until an ancestor is in the document.
   */
  override invalidate(_origin?: ManagedObject): void {
    RenderState.markChanged(this);
    // the rendering is about to begin, and only must not skip the control
    if (this._bOnBeforeRenderingPhase) {
      return;
    }

    const parent = this.getParent();
    const area = this.bOutput || parent instanceof UIArea ? this.getUIArea() : null;
    if (area) {
      if (!this._bIsBeingDestroyed) {
        area.addInvalidatedControl(this);
      }
    } else if (parent && !parent.isInvalidateSuppressed()) {
      if (this.bOutput || this.getVisible() !== false) {
        parent.invalidate(this);
      }
    }
  }

  /** Renders the control at once. */
  rerender(): void {
    UIArea.rerenderControl(this);
  }

  /**
   * Puts the control into an element of the document, by itself or by its id, or into the content of
   * another control. This waits until the core is ready.
   */
  placeAt(container: HTMLElement | Control | string, position: Placement = 'last'): this {
    const Core = kaw.ui.require('kaw/ui/core/Core');
    if (Core) {
      Core.ready(() => place(this, container, position));
    } else {
      place(this, container, position);
    }
    return this;
  }

  /** Custom style classes are written with the root element. Several are separated by blanks. */
  addStyleClass(names: string): this {
    for (const name of split(names)) {
      this.aCustomStyleClasses ??= [];
      this.mCustomStyleClassMap ??= Object.create(null) as Record<string, true>;
      if (!this.mCustomStyleClassMap[name]) {
        this.mCustomStyleClassMap[name] = true;
        this.aCustomStyleClasses.push(name);
        this.getDomRef()?.classList.add(name);
      }
    }
    return this;
  }

  removeStyleClass(names: string): this {
    for (const name of split(names)) {
      if (this.hasStyleClass(name)) {
        delete this.mCustomStyleClassMap![name];
        this.aCustomStyleClasses!.splice(this.aCustomStyleClasses!.indexOf(name), 1);
        this.getDomRef()?.classList.remove(name);
      }
    }
    return this;
  }

  toggleStyleClass(names: string, add?: boolean): this {
    for (const name of split(names)) {
      if (add ?? !this.hasStyleClass(name)) {
        this.addStyleClass(name);
      } else {
        this.removeStyleClass(name);
      }
    }
    return this;
  }

  hasStyleClass(names: string): boolean {
    const list = split(names);
    return list.length > 0 && list.every((name) => this.mCustomStyleClassMap?.[name]);
  }

  /** Binds a handler to the root element. It stays bound however often the control is rendered. */
  attachBrowserEvent(
    sEventType: string,
    fnHandler: BrowserEventHandler,
    oListener: object = this,
  ): this {
    if (sEventType && typeof sEventType === 'string' && typeof fnHandler === 'function') {
      const fnProxy = (event: object) => fnHandler.call(oListener, event as ControlEvent);
      // what a class attaches on creation, it attaches to each copy too
      const bClone = !this._bIsBeingCreated;
      this.aBindParameters = [
        ...(this.aBindParameters ?? []),
        { sEventType, fnHandler, oListener, fnProxy, bClone },
      ];
      const domRef = this.getDomRef();
      if (domRef) {
        jQuery(domRef).on(sEventType, fnProxy);
      }
    }
    return this;
  }

  detachBrowserEvent(
    sEventType: string,
    fnHandler: BrowserEventHandler,
    oListener: object = this,
  ): this {
    if (sEventType && typeof sEventType === 'string' && typeof fnHandler === 'function') {
      this._unbindBrowserEvents(
        (binding) =>
          binding.sEventType === sEventType &&
          binding.fnHandler === fnHandler &&
          binding.oListener === oListener,
      );
    }
    return this;
  }

  /** Counts from the next time on. */
  setBusyIndicatorDelay(delay: number): this {
    return this.setProperty('busyIndicatorDelay', delay, true);
  }

  /** The section is the suffix of the part to cover; without one it stays as it was. */
  setBusy(busy: boolean, section?: string): this {
    if (!!busy === this.getBusy()) {
      return this;
    }
    this._sBusySection = section ?? this._sBusySection;
    this.setProperty('busy', !!busy, true);
    if (busy) {
      Interaction.notifyShowBusyIndicator(this);
    } else {
      BusyIndicatorUtils.cancelDelay(this);
    }
    this._updateLayerDelegate();

    if (this.getDomRef()) {
      if (busy) {
        BusyIndicatorUtils.showAfterDelay(this);
      } else {
        BusyIndicatorUtils.hide(this);
        Interaction.notifyHideBusyIndicator(this);
      }
    }
    return this;
  }

  /** Whether the layer has to wait, since somebody is using what it would cover. */
  _putsOffBusyLayer?(): boolean;

  /** Covers the control, or the part with that suffix, so that nobody can reach it. */
  setBlocked(blocked: boolean, section?: string): this {
    if (!!blocked === this.getBlocked()) {
      return this;
    }
    this._sBlockSection = section ?? this._sBlockSection;
    this.setProperty('blocked', !!blocked, true);
    this._updateLayerDelegate();

    if (blocked) {
      BusyIndicatorUtils.showBlockLayer(this);
    } else {
      BusyIndicatorUtils.hideBlockLayer(this);
    }
    return this;
  }

  /** The field groups of the control, or those of the nearest container that has any. */
  _getFieldGroupIds(): string[] {
    const ids: string[] = this.getFieldGroupIds();
    const parent = this.getParent() as Partial<Control> | null;
    return ids.length > 0 ? ids : (parent?._getFieldGroupIds?.() ?? []);
  }

  triggerValidateFieldGroup(fieldGroupIds: string[]): void {
    this.fireValidateFieldGroup({ fieldGroupIds });
  }

  override clone(idSuffix?: string, localIds?: string[], options?: CloneOptions): this {
    const copy = super.clone(idSuffix, localIds, options) as this;
    copy.addStyleClass(this.aCustomStyleClasses?.join(' ') ?? '');
    for (const { sEventType, fnHandler, oListener, bClone } of this.aBindParameters ?? []) {
      if (bClone) {
        copy.attachBrowserEvent(sEventType, fnHandler, oListener === this ? copy : oListener);
      }
    }
    return copy;
  }

  override destroy(suppressInvalidate?: boolean | 'KeepDom'): void {
    if (this._bIsBeingDestroyed) {
      return;
    }
    this._cleanupBusyIndicator();
    this._unbindBrowserEvents(() => true);
    const ResizeHandler = kaw.ui.require('kaw/ui/core/ResizeHandler');
    ResizeHandler?.deregisterAllForControl(this.getId());
    if (UIArea._oFieldGroupControl === this) {
      UIArea._oFieldGroupControl = undefined;
    }

    if (!this.getVisible()) {
      InvisibleRenderer.getDomRef(this)?.remove();
    }
    if (suppressInvalidate !== 'KeepDom') {
      PreservedContent.findPreservedContent(this.getId()).remove();
    }
    super.destroy(suppressInvalidate);
  }

  _cleanupBusyIndicator(): void {
    BusyIndicatorUtils.cleanup(this);
  }

  /** The delegate brings the layers back after each rendering. */
  _updateLayerDelegate(): void {
    this.removeDelegate(BusyIndicatorUtils.delegate);
    if (this.getBusy() || this.getBlocked()) {
      this.addDelegate(BusyIndicatorUtils.delegate, false, this);
    }
  }

  _unbindBrowserEvents(matches: (binding: BrowserEventBinding) => boolean): void {
    const domRef = this.getDomRef();
    this.aBindParameters = this.aBindParameters?.filter((binding) => {
      if (!matches(binding)) {
        return true;
      }
      if (domRef) {
        jQuery(domRef).off(binding.sEventType, binding.fnProxy);
      }
      return false;
    });
  }
}

function split(names: string | null | undefined): string[] {
  return names?.match(/\S+/g) ?? [];
}

function place(
  control: Control,
  container: HTMLElement | Control | string,
  position: Placement,
): void {
  const target = findTarget(container);
  if (!target) {
    future.warningThrows(
      `placeAt cannot be processed because container ${container} does not have an aggregation 'content'.`,
    );
    return;
  }

  if (typeof position === 'number' && Number.isInteger(position)) {
    target.insertContent(control, position);
  } else if (position === 'first') {
    target.insertContent(control, 0);
  } else if (position === 'last') {
    target.addContent(control);
  } else if (position === 'only') {
    target.removeAllContent();
    target.addContent(control);
  } else {
    future.warningThrows(`Position ${position} is not supported for function placeAt.`);
  }
}

/** What holds the content: another control, or the UI area of an element. */
// biome-ignore lint/suspicious/noExplicitAny: a control with any aggregation "content"
function findTarget(container: HTMLElement | Control | string): any {
  const element = typeof container === 'string' ? Element.getElementById(container) : container;
  if (element instanceof Element) {
    return element.getMetadata().getAggregation('content') ? element : null;
  }
  const { STATIC_UIAREA_ID } = StaticArea;
  const isStaticArea =
    container === STATIC_UIAREA_ID || (container as HTMLElement | null)?.id === STATIC_UIAREA_ID;
  return isStaticArea ? StaticArea.getUIArea() : UIArea.create(container as HTMLElement | string);
}

export default Control;

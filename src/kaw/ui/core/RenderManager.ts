/**
 * Renders controls into the document. A pass starts with the first control: when its renderer allows
 * it, the pass patches the existing document in place, otherwise it writes markup, which replaces
 * the old content at the end. Then the controls are told that they are in the document, and the
 * focus is put back.
 */
import assert from '../../base/assert.ts';
import Log from '../../base/Log.ts';
import jQuery from '../dom/jQuery.ts';
import parseMarkup from '../dom/parseMarkup.ts';
import createEvent from '../events/ControlEvent.ts';
import Measurement from '../performance/Measurement.ts';
import Interaction from '../performance/trace/Interaction.ts';
import ActivityTracker from './ActivityTracker.ts';
import type { Control } from './Control.ts';
import FocusHandler, { type ControlFocusInfo } from './FocusHandler.ts';
import InvisibleRenderer from './InvisibleRenderer.ts';
import LabelEnablement from './LabelEnablement.ts';
import Patcher from './Patcher.ts';
import type { RendererObject } from './Renderer.ts';
import LegacyRendererInterface from './rendering/LegacyRendererInterface.ts';
import PreservedContent, { type PreserveListener } from './rendering/PreservedContent.ts';
import placement from './rendering/placement.ts';
import RendererInterface from './rendering/RendererInterface.ts';
import RenderingPass from './rendering/RenderingPass.ts';
import RenderState from './rendering/RenderState.ts';

const RenderPrefixes = {
  /** The placeholder of an invisible control. */
  Invisible: InvisibleRenderer.PlaceholderPrefix,
  /** Stands by for content that is rendered elsewhere. */
  Dummy: placement.STAND_BY,
  /** Holds content for a moment. */
  Temporary: 'kaw-ui-temporary-',
} as const;

/** Puts the new content of a pass into the document. Not called when it was updated in place. */
type Insert = (content: DocumentFragment) => void;

export class RenderManager extends LegacyRendererInterface {
  static RenderPrefixes = RenderPrefixes;

  static preserveContent = PreservedContent.preserveContent;
  static isPreservedContent = PreservedContent.isPreservedContent;
  static findPreservedContent = PreservedContent.findPreservedContent;
  static markPreservableContent = PreservedContent.markPreservableContent;

  static getRenderer = RenderState.getRenderer;
  static getApiVersion = RenderState.getApiVersion;
  static canSkipRendering = RenderState.canSkipRendering;
  static createInvisiblePlaceholderId = InvisibleRenderer.createInvisiblePlaceholderId;
  static isInlineTemplate = placement.isInlineTemplate;

  _patcher: Patcher;
  _patchingInterface: PatchingInterface;
  /** A call of `render` or after-rendering hooks are under way: `render` would break into them. */
  _bRendering = false;

  constructor() {
    super(new RenderingPass());
    this._patcher = new Patcher();
    this._patchingInterface = new PatchingInterface(this);
  }

  /** The listener is called before anything is moved out of an element, to be kept. */
  static attachPreserveListener(listener: PreserveListener, context: object = RenderManager): void {
    PreservedContent.attachPreserveListener(listener, context);
  }

  static detachPreserveListener(listener: PreserveListener, context: object = RenderManager): void {
    PreservedContent.detachPreserveListener(listener, context);
  }

  /** Makes the document lay the element out again. */
  static forceRepaint(elementOrId: HTMLElement | string): void {
    const isId = typeof elementOrId === 'string';
    const element = isId ? document.getElementById(elementOrId) : elementOrId;
    if (!element) {
      return;
    }
    Log.debug(`forcing a repaint for ${element.id || String(element)}`);
    const focused = document.activeElement as HTMLElement | null;
    const { display } = element.style;
    element.style.display = 'none';
    void element.offsetHeight;
    element.style.display = display;
    if (document.activeElement !== focused) {
      focused?.focus();
    }
  }

  /** What renderers and owners may use of the manager. */
  getInterface(): this {
    return this;
  }

  override renderControl(control?: Control | null): this {
    if (control && !control.isDestroyed()) {
      const isOutermost = this._pass.styleRecords.length === 1;
      try {
        this._renderControl(control);
      } catch (error) {
        if (isOutermost) {
          // Nothing half written must get into the next pass.
          this._reset();
        }
        throw error;
      }
    }
    return this;
  }

  /**
   * A whole pass for one control, whose content belongs under the target. With `complete`, unchanged
   * controls are rendered, too.
   */
  render(control: Control, target: Element, complete = false): this {
    if (this._bRendering) {
      Log.error(
        'Render must not be called within Before or After Rendering Phase. Call ignored.',
        null,
        'kaw.ui.core.RenderManager',
      );
      return this;
    }
    assert(control?.isA?.('kaw.ui.core.Control'), 'oControl must be a control');
    assert(target?.nodeType === Node.ELEMENT_NODE, 'oTargetDomNode must be a DOM element');

    const endStep = Interaction.notifyAsyncStep();
    const { activeElement } = document;
    this._bRendering = true;
    try {
      this._reset();
      this._pass.target = target;
      this._pass.isComplete = complete;
      this._renderControl(control);
      this._finish(target, (content) =>
        placement.replaceOld(control, target, content, this._pass.replacedElements),
      );
      replaceLostFocus(activeElement, control.getDomRef() ?? target);
    } finally {
      this._bRendering = false;
      this._reset();
      endStep();
    }
    return this;
  }

  /**
   * Puts everything that was written since the last pass into the target: with a number after that
   * many child elements, with true at the end, otherwise in place of the old content.
   */
  flush(target: Element, doNotPreserve?: boolean, position?: boolean | number): this {
    assert(target?.nodeType === Node.ELEMENT_NODE, 'oTargetDomNode must be a DOM element');

    const endStep = Interaction.notifyAsyncStep();
    const { activeElement } = document;
    try {
      this._finish(target, (content) => {
        if (!doNotPreserve && typeof position !== 'number' && !position) {
          PreservedContent.preserveContent(target);
        }
        placement.removeOld(this._pass.renderedControls);
        placement.insert(content, target, position);
      });
      replaceLostFocus(activeElement, target);
    } finally {
      this._reset();
      endStep();
    }
    return this;
  }

  override cleanupControlWithoutRendering(control?: Control | null): void {
    assert(
      !control || control.isA('kaw.ui.core.Control'),
      'oControl must be an kaw.ui.core.Control or empty',
    );
    const element = control?.getDomRef();
    if (!control || !element) {
      return;
    }
    notifyBeforeRendering(control);
    PreservedContent.preserveContent(element);
    if (!element.hasAttribute('data-kaw-ui-preserve')) {
      RenderState.leaveOut(control);
    }
  }

  /** Discards what was written. */
  destroy(): void {
    this._reset();
  }

  _renderControl(control: Control): void {
    const pass = this._pass;
    const isFirst = pass.mode === 'undecided';
    if (!isFirst && RenderState.isGuest(control)) {
      return;
    }
    if (isFirst) {
      // The decision has to see what the control changes in its hook.
      notifyBeforeRendering(control);
      pass.mode = pass.buffer.length > 0 ? 'markup' : this._startPatching(control);
    }

    if (pass.mode === 'markup' || pass.buffer.length > 0 || pass.legacySubtreeId) {
      this._write(control, this, isFirst);
    } else if (RenderState.getApiVersion(RenderState.getRenderer(control)) === 1) {
      this._writeLegacySubtree(control);
    } else {
      this._patch(control, isFirst);
    }
  }

  /** Points the patcher to the control's old element. Markup is written where that isn't possible. */
  _startPatching(control: Control): 'markup' | 'patching' {
    const old = RenderState.getOldElement(control);
    if (
      RenderState.getApiVersion(RenderState.getRenderer(control)) === 1 ||
      PreservedContent.isPreservedContent(old)
    ) {
      return 'markup';
    }
    const { target } = this._pass;
    const isInPlace = old && (!target || old.parentNode === target);
    if (isInPlace) {
      FocusHandler.storePatchingControlFocusInfo(old);
    } else if (target && 'ownerSVGElement' in target) {
      // The patcher builds what is new aside, where it can't know that it belongs to a picture.
      return 'markup';
    }
    this._patcher.setRootNode(isInPlace ? old : null);
    return 'patching';
  }

  /** Updates the control in the document, or leaves it alone when nothing can have changed. */
  _patch(control: Control, isNotified: boolean): void {
    const canSkip = !this._pass.isComplete && !this._patcher.isCreating();
    const unchanged = canSkip ? RenderState.findUnchanged(control) : null;
    if (unchanged) {
      this._patcher.alignWithDom(unchanged);
    } else {
      this._write(control, this._patchingInterface, isNotified);
    }
  }

  /** Writes markup for one control and all that it renders, in the middle of a patching pass. */
  _writeLegacySubtree(control: Control): void {
    const pass = this._pass;
    pass.legacySubtreeId = control.getId();
    this._write(control, this, false);
    const markup = pass.buffer.join('');
    pass.buffer = [];
    pass.legacySubtreeId = '';
    this._patcher.unsafeHtml(markup, control.getId());
  }

  _write(control: Control, face: RendererInterface, isNotified: boolean): void {
    if (!isNotified) {
      notifyBeforeRendering(control);
    }
    // its hook may have ended it
    if (control.isDestroyed()) {
      return;
    }
    if (face === this) {
      this._pass.noteReplaced(RenderState.getOldElement(control));
    }
    if (control.bOutput === true && control.aBindParameters?.length) {
      this._pass.formerRoots.set(control, control.getDomRef());
    }
    const renderer = RenderState.getRenderer(control);
    if (renderer === InvisibleRenderer) {
      // not every element may stand everywhere, so a row writes a placeholder of its own
      (control.getRenderer()?.renderInvisible ?? InvisibleRenderer.render)(face, control);
      control.bOutput = 'invisible';
    } else if (typeof renderer?.render === 'function') {
      control.bOutput = this._runRenderer(renderer as RendererObject, control, face);
    } else {
      control.bOutput = false;
      Log.error(
        `The renderer for class ${control.getMetadata().getName()} is not defined or does not ` +
          `define a render function! Rendering of ${control.getId()} will be skipped!`,
      );
    }
    this._pass.renderedControls.push(control);
    RenderState.settle(control);
  }

  /** Answers whether the control has written anything. */
  _runRenderer(renderer: RendererObject, control: Control, face: RendererInterface): boolean {
    const { styleRecords, buffer } = this._pass;
    const isPatching = face === this._patchingInterface;
    const position = () => (isPatching ? this._patcher.getCurrentNode() : buffer.length);

    const { aCustomStyleClasses } = control;
    styleRecords.push(aCustomStyleClasses?.length ? { aCustomStyleClasses } : {});
    control._bRenderingPhase = true;
    const start = position();
    try {
      renderer.render!(face, control);
    } finally {
      control._bRenderingPhase = false;
      styleRecords.pop();
    }

    const hasOutput = position() !== start;
    if (isPatching && !hasOutput) {
      this._patcher.unsafeHtml('', RenderState.getOldElement(control)?.id);
    }
    return hasOutput;
  }

  /** Brings the new content into the document, then tells the controls and restores the focus. */
  _finish(target: Element, insert: Insert): void {
    const { mode, buffer, renderedControls, replacedElements, formerRoots, depth } = this._pass;
    let focusInfo: ControlFocusInfo | null | undefined;
    let movedFocus: HTMLElement | null = null;

    if (mode === 'patching') {
      // What was written outside of all controls since the first one.
      this._patcher.unsafeHtml(buffer.join(''));
      const root = this._patcher.getRootNode()!;
      if (root.nodeType === Node.DOCUMENT_FRAGMENT_NODE) {
        focusInfo = FocusHandler.getControlFocusInfo();
        insert(root as DocumentFragment);
      } else {
        focusInfo = FocusHandler.getPatchingControlFocusInfo();
        this._patcher.removeReplacedRoot();
      }
      movedFocus = this._patcher.getMovedFocus();
    } else {
      focusInfo = FocusHandler.getControlFocusInfo();
      insert(parseMarkup(buffer.join(''), target));
    }
    placement.removeReplaced(replacedElements);
    placement.removeDestroyed(renderedControls);
    // only now, so that a renderer which fails costs nobody its events
    formerRoots.forEach(unbindBrowserEvents);

    assert(depth === 0, 'RenderManager: Mismatched opening and closing tags. Verify renderers!');
    // The hooks may use this manager for a pass of their own.
    this._reset();
    try {
      this._notifyAfterRendering(renderedControls);
    } finally {
      restoreFocus(focusInfo, movedFocus);
      renderedControls.forEach(bindBrowserEvents);
      ActivityTracker.refresh();
    }
  }

  /** All controls are told, also when one of them fails; the caller gets the first error. */
  _notifyAfterRendering(controls: Control[]): void {
    const errors: unknown[] = [];
    const wasRendering = this._bRendering;
    this._bRendering = true;
    for (const control of controls) {
      control._kawui_bInAfterRenderingPhase = true;
    }
    for (const control of controls) {
      try {
        if (control.bOutput === true && !control.isDestroyed()) {
          notifyAfterRendering(control);
          LabelEnablement._onControlRendered(control);
        }
      } catch (error) {
        errors.push(error);
      }
    }
    for (const control of controls) {
      // an object from which a member was deleted is a slow one ever after
      control._kawui_bInAfterRenderingPhase = undefined;
    }
    this._bRendering = wasRendering;

    if (errors.length > 0) {
      for (const error of errors.slice(1)) {
        Log.error('A control failed after its rendering', error, 'kaw.ui.core.RenderManager');
      }
      throw errors[0];
    }
  }

  _reset(): void {
    this._pass.reset();
    this._patcher.reset();
  }
}

/** The face that renderers get while the pass patches. */
class PatchingInterface extends RendererInterface {
  _manager: RenderManager;

  constructor(manager: RenderManager) {
    super(manager._pass, manager._patcher);
    this._manager = manager;
  }

  override renderControl(control?: Control | null): this {
    this._manager.renderControl(control);
    return this;
  }

  override cleanupControlWithoutRendering(control?: Control | null): void {
    this._manager.cleanupControlWithoutRendering(control);
  }

  override _keepElement(element: Element): this {
    this._manager._patcher.alignWithDom(element);
    return this;
  }
}

/** What the control changes in its hook is part of the rendering that follows. */
function notifyBeforeRendering(control: Control): void {
  if (!control._hasHandler('onBeforeRendering')) {
    return;
  }
  control._bOnBeforeRenderingPhase = true;
  try {
    control._handleEvent(createEvent('BeforeRendering', { srcControl: control }));
  } finally {
    control._bOnBeforeRenderingPhase = false;
  }
}

function notifyAfterRendering(control: Control): void {
  if (!control._hasHandler('onAfterRendering')) {
    return;
  }
  const describe = () => ({
    id: `${control.getId()}---AfterRendering`,
    info: `AfterRendering of ${control.getMetadata().getName()}`,
    categories: ['rendering', 'after'],
  });
  Measurement.run(describe, () =>
    control._handleEvent(createEvent('AfterRendering', { srcControl: control })),
  );
}

function unbindBrowserEvents(element: Element | null, control: Control): void {
  if (element) {
    for (const { sEventType, fnProxy } of control.aBindParameters ?? []) {
      jQuery(element).off(sEventType, fnProxy);
    }
  }
}

/** What a hook has attached since the rendering is on the element already, and is not doubled. */
function bindBrowserEvents(control: Control): void {
  const element = control.aBindParameters?.length ? control.getDomRef() : null;
  if (element) {
    for (const { sEventType, fnProxy } of control.aBindParameters!) {
      jQuery(element).off(sEventType, fnProxy).on(sEventType, fnProxy);
    }
  }
}

function restoreFocus(
  info: ControlFocusInfo | null | undefined,
  movedFocus: HTMLElement | null,
): void {
  try {
    FocusHandler.restoreFocus(info);
    if (movedFocus?.isConnected && document.activeElement === document.body) {
      FocusHandler.giveBack(movedFocus);
    }
  } catch (error) {
    Log.warning(`Problems while restoring the focus after rendering: ${error}`);
  }
}

/** Where what had the focus is gone, unless the rendering that is due next shows it again. */
function replaceLostFocus(before: Element | null, rendered: Element): void {
  if (before && !before.isConnected && document.activeElement === document.body) {
    setTimeout(() => FocusHandler.replaceLost(rendered), 0);
  }
}

export default RenderManager;

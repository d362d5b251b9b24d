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
import Interaction from '../performance/trace/Interaction.ts';
import ActivityTracker from './ActivityTracker.ts';
import type { Control } from './Control.ts';
import type { Element as ControlElement } from './Element.ts';
import FocusHandler, { type ControlFocusInfo } from './FocusHandler.ts';
import InvisibleRenderer from './InvisibleRenderer.ts';
import Patcher from './Patcher.ts';
import type { RendererObject } from './Renderer.ts';
import type { AccessibilityValues } from './rendering/accessibilityState.ts';
import controlData from './rendering/controlData.ts';
import MarkupWriter from './rendering/MarkupWriter.ts';
import PreservedContent from './rendering/PreservedContent.ts';
import RendererInterface from './rendering/RendererInterface.ts';
import RenderingPass from './rendering/RenderingPass.ts';
import RenderState from './rendering/RenderState.ts';

const RenderPrefixes = {
  /** The placeholder of an invisible control. */
  Invisible: InvisibleRenderer.PlaceholderPrefix,
  /** Stands by for content that is rendered elsewhere. */
  Dummy: 'kaw-ui-dummy-',
  /** Holds content for a moment. */
  Temporary: 'kaw-ui-temporary-',
} as const;

/** Puts the new content of a pass into the document. Not called when it was updated in place. */
type Insert = (content: DocumentFragment) => void;

export class RenderManager extends RendererInterface {
  static RenderPrefixes = RenderPrefixes;

  static preserveContent = PreservedContent.preserveContent;
  static isPreservedContent = PreservedContent.isPreservedContent;
  static findPreservedContent = PreservedContent.findPreservedContent;
  static markPreservableContent = PreservedContent.markPreservableContent;
  static attachPreserveListener = PreservedContent.attachPreserveListener;
  static detachPreserveListener = PreservedContent.detachPreserveListener;

  static getRenderer = RenderState.getRenderer;
  static getApiVersion = RenderState.getApiVersion;
  static canSkipRendering = RenderState.canSkipRendering;
  static createInvisiblePlaceholderId = InvisibleRenderer.createInvisiblePlaceholderId;

  declare _output: MarkupWriter;
  _patcher: Patcher;
  _patchingInterface: PatchingInterface;
  /** A call of `render` or after-rendering hooks are under way: `render` would break into them. */
  _bRendering = false;

  constructor() {
    const pass = new RenderingPass();
    super(pass, new MarkupWriter(pass));
    this._patcher = new Patcher();
    this._patchingInterface = new PatchingInterface(this);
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

  /** An inline template belongs to the page: it is emptied and never removed. */
  static isInlineTemplate(element: Element): boolean {
    return element.hasAttribute('data-kaw-ui-template');
  }

  /** What renderers and owners may use of the manager. */
  getInterface(): this {
    return this;
  }

  override renderControl(control?: Control | null): this {
    if (control) {
      this._renderControl(control);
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
    this._bRendering = true;
    try {
      this._reset();
      this._pass.target = target;
      this._pass.isComplete = complete;
      this._renderControl(control);
      this._finish(target, (content) => replaceOutput(control, target, content));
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
    try {
      if (!doNotPreserve && typeof position !== 'number' && !position) {
        PreservedContent.preserveContent(target);
      }
      this._finish(target, (content) => {
        for (const control of this._pass.renderedControls) {
          const old = control.getDomRef();
          if (old && !PreservedContent.isPreservedContent(old)) {
            removeOutput(old);
          }
        }
        insertAt(target, content, position);
      });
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

  // Calls of renderers without an `apiVersion`. They write their tags themselves.

  write(...markup: unknown[]): this {
    this._output.unsafeHtml(markup.join(''));
    return this;
  }

  writeEscaped(text?: string | null): this {
    this._output.text(text ?? '');
    return this;
  }

  writeAttribute(name: string, value: unknown): this {
    this._output.unsafeHtml(` ${name}="${value}"`);
    return this;
  }

  writeAttributeEscaped(name: string, value: unknown): this {
    this._output.attr(name, value);
    return this;
  }

  writeControlData(element: ControlElement): this {
    this._output.attr('id', element.getId());
    for (const [name, value] of controlData(element)) {
      this._output.attr(name, value);
    }
    return this;
  }

  addClass(name?: string | null): this {
    if (name) {
      this._output.class(name);
    }
    return this;
  }

  /** With false, without custom style classes; with an element, with those of that element. */
  writeClasses(element?: ControlElement | false | null): this {
    const record = this._pass.getStyleRecord();
    const custom = element
      ? (element as Partial<Control>).aCustomStyleClasses
      : element === false
        ? undefined
        : record.aCustomStyleClasses;
    this._output.writeClasses(custom);
    if (!element) {
      record.aCustomStyleClasses = undefined;
    }
    return this;
  }

  addStyle(name: string, value: string | number | null | undefined): this {
    assert(typeof name === 'string', 'sName must be a string');
    if (this._isStyleValue(value)) {
      this._output.style(name, value);
    }
    return this;
  }

  writeStyles(): this {
    this._output.writeStyles();
    return this;
  }

  writeAccessibilityState(
    element?: ControlElement | null,
    values?: AccessibilityValues | null,
  ): this {
    return this.accessibilityState(element, values);
  }

  writeIcon(uri: string, classes?: string | string[], attributes?: Record<string, any>): this {
    return this.icon(uri, classes, attributes);
  }

  _renderControl(control: Control): void {
    const pass = this._pass;
    const isFirst = pass.mode === 'undecided';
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
    }
    this._patcher.setRootNode(isInPlace ? old : null);
    return 'patching';
  }

  /** Updates the control in the document, or leaves it alone when nothing can have changed. */
  _patch(control: Control, isNotified: boolean): void {
    const old = RenderState.getOldElement(control);
    const canSkip = !this._pass.isComplete && !this._patcher.isCreating();
    if (canSkip && RenderState.isUnchanged(control, old)) {
      this._patcher.alignWithDom(old);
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
    if (control.bOutput === true) {
      bindBrowserEvents(control, 'off');
    }

    const renderer = RenderState.getRenderer(control);
    if (renderer === InvisibleRenderer) {
      InvisibleRenderer.render(face, control);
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
      this._patcher.unsafeHtml('', control.getId());
    }
    return hasOutput;
  }

  /** Brings the new content into the document, then tells the controls and restores the focus. */
  _finish(target: Element, insert: Insert): void {
    const { mode, buffer, renderedControls, depth } = this._pass;
    let focusInfo: ControlFocusInfo | null | undefined;
    let movedFocus: HTMLElement | null = null;

    if (mode === 'patching') {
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

    assert(depth === 0, 'RenderManager: Mismatched opening and closing tags. Verify renderers!');
    // The hooks may use this manager for a pass of their own.
    this._reset();
    this._notifyAfterRendering(renderedControls);
    restoreFocus(focusInfo, movedFocus);
    for (const control of renderedControls) {
      bindBrowserEvents(control, 'on');
    }
    ActivityTracker.refresh();
  }

  _notifyAfterRendering(controls: Control[]): void {
    const wasRendering = this._bRendering;
    this._bRendering = true;
    for (const control of controls) {
      control._kawui_bInAfterRenderingPhase = true;
    }
    try {
      for (const control of controls) {
        if (control.bOutput === true) {
          control._handleEvent(createEvent('AfterRendering', { srcControl: control }));
        }
      }
    } finally {
      for (const control of controls) {
        delete control._kawui_bInAfterRenderingPhase;
      }
      this._bRendering = wasRendering;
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
}

/** What the control changes in its hook is part of the rendering that follows. */
function notifyBeforeRendering(control: Control): void {
  control._bOnBeforeRenderingPhase = true;
  try {
    control._handleEvent(createEvent('BeforeRendering', { srcControl: control }));
  } finally {
    control._bOnBeforeRenderingPhase = false;
  }
}

/** Browser events move along with the root element of their control. */
function bindBrowserEvents(control: Control, action: 'on' | 'off'): void {
  const element = control.aBindParameters?.length ? control.getDomRef() : null;
  if (element) {
    for (const { sEventType, fnProxy } of control.aBindParameters!) {
      (jQuery(element) as any)[action](sEventType, fnProxy);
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
      movedFocus.focus({ preventScroll: true });
    }
  } catch (error) {
    Log.warning(`Problems while restoring the focus after rendering: ${error}`);
  }
}

function removeOutput(element: Element): void {
  if (RenderManager.isInlineTemplate(element)) {
    element.replaceChildren();
  } else {
    element.remove();
  }
}

function insertAt(
  target: Element,
  content: DocumentFragment,
  position: boolean | number | undefined,
): void {
  if (typeof position === 'number') {
    const previous = target.children[position - 1];
    if (position <= 0) {
      target.prepend(content);
    } else if (previous) {
      previous.after(content);
    } else {
      target.append(content);
    }
  } else if (position) {
    target.append(content);
  } else {
    target.replaceChildren(content);
  }
}

/** Puts the new content of a control in the place of its old element. */
function replaceOutput(control: Control, target: Element, content: DocumentFragment): void {
  const old =
    RenderState.getElementInPage(control) ??
    document.getElementById(RenderPrefixes.Dummy + control.getId());

  if (!old || old.parentNode !== target) {
    if (old && !PreservedContent.isPreservedContent(old)) {
      removeOutput(old);
    }
    target.append(content);
  } else if (RenderManager.isInlineTemplate(old)) {
    old.replaceChildren(content);
  } else if (content.hasChildNodes()) {
    old.replaceWith(content);
  } else if (!(control.getParent() as any)?._onChildRerenderedEmpty?.(control, old)) {
    old.remove();
  }
}

export default RenderManager;

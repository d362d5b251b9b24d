/**
 * The calls through which renderers write. A renderer works the same whether they become markup or
 * go into the live document. Wrong use is reported by an assertion that names the call, and work
 * goes on.
 */
import assert from '../../../base/assert.ts';
import longWords from '../../dom/longWords.ts';
import type { Control } from '../Control.ts';
import type { Element as ControlElement } from '../Element.ts';
import accessibilityState, { type AccessibilityValues } from './accessibilityState.ts';
import controlData from './controlData.ts';
import type { RendererOutput } from './MarkupWriter.ts';
import type { RenderingPass } from './RenderingPass.ts';
import writeIcon from './writeIcon.ts';

const VALID_NAME = /^[A-Za-z_][\w.:-]*$/;
const VALID_STYLE_NAME = /^(--[\w-]+|-?[A-Za-z][A-Za-z-]*)$/;

export abstract class RendererInterface {
  _pass: RenderingPass;
  _output: RendererOutput;

  constructor(pass: RenderingPass, output: RendererOutput) {
    this._pass = pass;
    this._output = output;
  }

  /** Renders a child at this place. Without a control nothing happens. */
  abstract renderControl(control?: Control | null): this;

  /** For a container that keeps a child but leaves it out of its output this time. */
  abstract cleanupControlWithoutRendering(control?: Control | null): void;

  /**
   * Leaves an element that the control has made itself at this place, with all that it holds: focus,
   * hover and scroll positions stay. Markup can't hold an element, so the control puts it there after
   * the rendering where it is missing.
   */
  _keepElement(_element: Element): this {
    return this;
  }

  /**
   * What the function finds out about the object, once for all controls of the pass: thousands of rows
   * ask the same of their table. One object can have one such answer.
   */
  _findOnce<Subject extends object, Facts>(
    subject: Subject,
    find: (subject: Subject) => Facts,
  ): Facts {
    const { facts } = this._pass;
    if (!facts.has(subject)) {
      facts.set(subject, find(subject));
    }
    return facts.get(subject) as Facts;
  }

  /** Opens the start tag of an element. A control gives it its id and its marks. */
  openStart(tagName: string, controlOrId?: ControlElement | string | null): this {
    this._startTag('openStart', tagName, controlOrId);
    return this;
  }

  /** Opens the tag of an element that has no content; `voidEnd` ends it. */
  voidStart(tagName: string, controlOrId?: ControlElement | string | null): this {
    this._startTag('voidStart', tagName, controlOrId);
    return this;
  }

  attr(name: string, value: unknown): this {
    this._expectStartTag('attr');
    assertName('attr', name, VALID_NAME);
    this._output.attr(name, value);
    return this;
  }

  class(name: string): this {
    this._expectStartTag('class');
    if (name) {
      this._output.class(name);
    }
    return this;
  }

  /** A value that is absent, empty or the number 0 writes nothing; the text "0" does. */
  style(name: string, value: string | number | null | undefined): this {
    assertName('style', name, VALID_STYLE_NAME);
    if (this._isStyleValue(value)) {
      this._output.style(name, value);
    }
    return this;
  }

  /**
   * Ends the start tag. The first element of a control gets the control's custom style classes,
   * unless they are to wait for a later one.
   */
  openEnd(withoutStyleClasses?: true): this {
    this._expectStartTag('openEnd', false);
    this._endTag(withoutStyleClasses);
    this._output.openEnd();
    return this;
  }

  voidEnd(withoutStyleClasses?: true): this {
    this._expectStartTag('voidEnd', true);
    this._endTag(withoutStyleClasses);
    this._pass.depth -= 1;
    this._output.voidEnd();
    return this;
  }

  close(tagName: string): this {
    this._expectNoStartTag('close');
    assertName('close', tagName, VALID_NAME);
    this._pass.depth -= 1;
    this._output.close(tagName);
    return this;
  }

  /** Writes text; never markup. */
  text(text: string): this {
    this._expectNoStartTag('text');
    const [first, ...others] = longWords.split(String(text ?? ''));
    this._output.text(first);
    for (const part of others) {
      this._output.openStart('span');
      this._output.class(longWords.BREAK);
      this._output.openEnd();
      this._output.close('span');
      this._output.text(part);
    }
    return this;
  }

  /** Writes markup as it is. Never give it anything from outside that has not been sanitised. */
  unsafeHtml(markup: string): this {
    this._expectNoStartTag('unsafeHtml');
    this._output.unsafeHtml(markup);
    return this;
  }

  /** Writes a glyph for an icon URI, an image for any other. */
  icon(
    uri: string,
    classes?: string | string[] | null,
    attributes?: Record<string, unknown> | null,
  ): this {
    writeIcon(this, uri, classes, attributes);
    return this;
  }

  /**
   * Writes role and "aria-" attributes: what the element's own state says, overridden by the given
   * values. Without an element only the values count.
   */
  accessibilityState(values: AccessibilityValues): this;
  accessibilityState(element?: ControlElement | null, values?: AccessibilityValues | null): this;
  accessibilityState(
    first?: ControlElement | AccessibilityValues | null,
    values?: AccessibilityValues | null,
  ): this {
    accessibilityState(this, first, values);
    return this;
  }

  _startTag(
    call: 'openStart' | 'voidStart',
    tagName: string,
    controlOrId?: ControlElement | string | null,
  ): void {
    this._expectNoStartTag(call);
    assertName(call, tagName, VALID_NAME);
    this._pass.openTag = tagName;
    this._pass.isVoid = call === 'voidStart';
    this._pass.depth += 1;

    if (!controlOrId || typeof controlOrId === 'string') {
      this._output[call](tagName, controlOrId ?? undefined);
      return;
    }
    if (!isElement(controlOrId)) {
      assert(false, 'vControlOrId must be an kaw.ui.core.Element');
      this._output[call](tagName);
      return;
    }
    this._output[call](tagName, controlOrId.getId());
    controlData(this._output, controlOrId);
  }

  _endTag(withoutStyleClasses?: true): void {
    assert(
      withoutStyleClasses === undefined || withoutStyleClasses === true,
      'The private parameter bExludeStyleClasses must be true or omitted!',
    );
    this._pass.openTag = '';
    const record = this._pass.getStyleRecord();
    if (!withoutStyleClasses && record.aCustomStyleClasses) {
      for (const name of record.aCustomStyleClasses) {
        this._output.class(name);
      }
      record.aCustomStyleClasses = undefined;
    }
  }

  /** Whether a style value writes anything. Values of a wrong kind are reported. */
  _isStyleValue(value: unknown): value is string | number {
    if (value === undefined || value === null || value === '' || value === 0) {
      return false;
    }
    assert(
      typeof value === 'string' || typeof value === 'number',
      'value must be a string or number',
    );
    return true;
  }

  // these are asked with each call of each renderer, so no message is made ready for them

  _expectStartTag(call: string, isVoid?: boolean): void {
    const { openTag } = this._pass;
    if (!openTag) {
      assert(false, `${call}: no start tag is open`);
    } else if (isVoid !== undefined && isVoid !== this._pass.isVoid) {
      const opener = isVoid ? 'openStart' : 'voidStart';
      assert(false, `${call}: the start tag of '${openTag}' was opened with ${opener}`);
    }
  }

  _expectNoStartTag(call: string): void {
    const { openTag } = this._pass;
    if (openTag) {
      assert(false, `${call}: the start tag of '${openTag}' is still open`);
    }
  }
}

function isElement(value: unknown): value is ControlElement {
  return !!(value as ControlElement | null)?.isA?.('kaw.ui.core.Element');
}

function assertName(call: string, name: string, pattern: RegExp): void {
  if (!pattern.test(name)) {
    assert(false, `${call}: '${name}' is not a valid name`);
  }
}

export default RendererInterface;

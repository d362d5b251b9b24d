/**
 * What renderers without an `apiVersion` use beside the other calls. They write their tags
 * themselves, so they can only write markup: "<div", then the control's data, classes and styles,
 * then ">", the content and the end tag.
 */
import assert from '../../../base/assert.ts';
import type { Control } from '../Control.ts';
import type { Element as ControlElement } from '../Element.ts';
import accessibilityState, { type AccessibilityValues } from './accessibilityState.ts';
import controlData from './controlData.ts';
import MarkupWriter from './MarkupWriter.ts';
import RendererInterface from './RendererInterface.ts';
import type { RenderingPass } from './RenderingPass.ts';

export abstract class LegacyRendererInterface extends RendererInterface {
  /**
   * Only narrows the type of the inherited field; a plain field declaration could reset it after
   * the super call.
   */
  declare _output: MarkupWriter;

  constructor(pass: RenderingPass) {
    super(pass, new MarkupWriter(pass));
  }

  /**
   * The parts are joined without a separator, null and undefined as nothing, and are not encoded:
   * callers encode them beforehand.
   */
  write(...markup: unknown[]): this {
    this._output.unsafeHtml(markup.join(''));
    return this;
  }

  writeEscaped(text?: string | null): this {
    this._output.text(text ?? '');
    return this;
  }

  /**
   * The value goes in unencoded, so a double quote in it would end the attribute early.
   */
  writeAttribute(name: string, value: unknown): this {
    this._output.unsafeHtml(` ${name}="${value}"`);
    return this;
  }

  /**
   * Bypasses attr, so even a style attribute is written at once instead of replacing the collected
   * styles.
   */
  writeAttributeEscaped(name: string, value: unknown): this {
    this._output.writeAttribute(name, value);
    return this;
  }

  writeControlData(element: ControlElement): this {
    this._output.attr('id', element.getId());
    controlData(this._output, element);
    return this;
  }

  /**
   * Only collects the name in the style record; it reaches the markup with writeClasses, which has
   * to come before the ">" of the tag.
   */
  addClass(name?: string | null): this {
    if (name) {
      this._output.class(name);
    }
    return this;
  }

  /** With false, without custom style classes; with an element, with those of that element. */
  writeClasses(element?: ControlElement | false | null): this {
    // Collected classes come first, then the custom ones: "a" and "b" with custom "c" give
    // class="a b c".
    const record = this._pass.getStyleRecord();
    const custom = element
      ? (element as Partial<Control>).aCustomStyleClasses
      : element === false
        ? undefined
        : record.aCustomStyleClasses;
    this._output.writeClasses(custom);
    // The custom classes of the record are used up here, or dropped with false, so a later tag
    // does not get them too. A call with an element leaves them for a later one.
    if (!element) {
      record.aCustomStyleClasses = undefined;
    }
    return this;
  }

  /**
   * A value that _isStyleValue turns down is skipped; others wait in the record, as "width: 10px;"
   * does, until writeStyles.
   */
  addStyle(name: string, value: string | number | null | undefined): this {
    assert(typeof name === 'string', 'sName must be a string');
    if (this._isStyleValue(value)) {
      this._output.style(name, value);
    }
    return this;
  }

  /**
   * Empties the collected styles as well, so a second call writes nothing unless styles were added
   * in between.
   */
  writeStyles(): this {
    this._output.writeStyles();
    return this;
  }

  writeAccessibilityState(
    elementOrValues?: ControlElement | AccessibilityValues | null,
    values?: AccessibilityValues | null,
  ): this {
    accessibilityState(this._output, elementOrValues, values);
    return this;
  }

  writeIcon(uri: string, classes?: string | string[], attributes?: Record<string, unknown>): this {
    return this.icon(uri, classes, attributes);
  }
}

export default LegacyRendererInterface;

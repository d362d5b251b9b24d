/** A node of the tree that a renderer builds first and then writes in one go. */
import encodeXML from '../../../../base/security/encodeXML.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { HtmlElementRenderer } from './HtmlElementRenderer.ts';

/** A text is markup. */
export type HtmlChild = string | HtmlElement | Control;
export type AttributeValue = string | number | boolean | string[] | Map<string, string | number>;

export class HtmlElement {
  readonly _sName: string;
  readonly _mAttributes = new Map<string, AttributeValue>();
  readonly _aChildren: HtmlChild[] = [];
  /** The control whose root this is. */
  _oControl: Control | undefined;

  constructor(name: string) {
    this._sName = name;
  }

  /** The text as markup. */
  static encode(text: string, withLineBreaks = false): string {
    return withLineBreaks
      ? text
          .split(/\r\n|\r|\n/)
          .map(encodeXML)
          .join('<br>')
      : encodeXML(text);
  }

  setId(id: string): this {
    return this.setAttribute('id', id);
  }

  /** Without a value, nothing is set. The texts of a list follow each other directly, those of an id list behind blanks. */
  setAttribute(name: string, value: AttributeValue | undefined, isIdList = false): this {
    const written = isIdList && Array.isArray(value) ? value.join(' ') || undefined : value;
    if (written !== undefined) {
      this._mAttributes.set(name, written);
    }
    return this;
  }

  addClass(name: string): this {
    const former = this._mAttributes.get('class') ?? [];
    return this.setAttribute('class', [
      ...(Array.isArray(former) ? former : [String(former)]),
      name,
    ]);
  }

  addStyle(name: string, value: string | number): this {
    const former = this._mAttributes.get('style');
    return this.setAttribute(
      'style',
      (former instanceof Map ? former : new Map()).set(name, value),
    );
  }

  /** A text is written as it is: never give one that comes from data. */
  addChild(child: HtmlChild): this {
    this._aChildren.push(child);
    return this;
  }

  /** Leaves out the absent ones. */
  addChildren(...children: (HtmlElement | Control | false | null | undefined)[]): this {
    this._aChildren.push(...children.filter((child) => !!child));
    return this;
  }

  addChildEscaped(text: string, withLineBreaks = false): this {
    return this.addChild(HtmlElement.encode(text, withLineBreaks));
  }

  addControlData(control: Control): this {
    this._oControl = control;
    return this;
  }

  getRenderer(): HtmlElementRenderer {
    return new HtmlElementRenderer(this);
  }
}

export default HtmlElement;

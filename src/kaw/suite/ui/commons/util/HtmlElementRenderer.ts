/** Writes one node of an element tree, with all below it. */
import Log from '../../../../base/Log.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { HtmlElement } from './HtmlElement.ts';

export class HtmlElementRenderer {
  readonly apiVersion = 2;
  readonly _element: HtmlElement;

  constructor(element: HtmlElement) {
    this._element = element;
  }

  render(rm: RendererInterface): void {
    const { _sName, _oControl, _mAttributes } = this._element;
    // A control set through addControlData wins over the id attribute, and _renderAttributes
    // leaves out 'id' in either case, so the root gets its id from this call alone.
    rm.openStart(_sName, _oControl ?? _mAttributes.get('id')?.toString());
    this._renderAttributes(rm);
    rm.openEnd();
    this._renderChildren(rm);
    rm.close(_sName);
  }

  _renderAttributes(rm: RendererInterface): void {
    for (const [name, value] of this._element._mAttributes) {
      if (name === 'class') {
        // The value may be a text or a list, and one entry may hold several names: ['a b', 'c']
        // leads to three calls, for a, b and c.
        for (const styleClass of [value].flat().join(' ').split(' ')) {
          rm.class(styleClass);
        }
      } else if (name === 'style') {
        for (const [property, style] of value instanceof Map ? value : []) {
          rm.style(property, style);
        }
      } else if (name !== 'id') {
        // A list is joined without blanks, so ['a', 'b'] becomes "ab"; an id list was already
        // joined with blanks in setAttribute.
        rm.attr(name, Array.isArray(value) ? value.join('') : value);
      }
    }
  }

  _renderChildren(rm: RendererInterface): void {
    // Looked up while rendering because HtmlElement itself imports this module; the import above
    // is for the type only.
    const Node = kaw.ui.requireSync('kaw/suite/ui/commons/util/HtmlElement');
    for (const child of this._element._aChildren) {
      if (typeof child === 'string') {
        rm.unsafeHtml(child);
      } else if (child instanceof Node) {
        child.getRenderer().render(rm);
      } else if (child instanceof Control) {
        rm.renderControl(child);
      } else {
        Log.error(
          `${typeof child} cannot be a child of a HTML element. Skipping rendering for this child.`,
        );
      }
    }
  }
}

export default HtmlElementRenderer;

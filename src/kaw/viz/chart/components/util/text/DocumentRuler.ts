/*
 * Finds a text's length by writing it and its CSS into an SVG text element, which is made on first
 * use and kept until release. A later call then starts with a new one.
 */
import SVG from '../../../../framework/common/util/SVG.ts';
import FontCss from './FontCss.ts';
import { HiddenRoot } from './HiddenRoot.ts';
import type { TextRuler } from './TextRuler.ts';

/** Measures texts by loading them into one hidden SVG text element. */
export class DocumentRuler implements TextRuler {
  private readonly _root = new HiddenRoot();
  private _node: SVGTextContentElement | null = null;

  length(text: string, css: string): number {
    this._node ??= this._createNode();
    const node = this._node;
    const lengthOf = (content: string) => {
      node.textContent = content;
      return node.getComputedTextLength();
    };

    // Replaces the previous call's font, and has to precede the lengths read below.
    node.setAttribute('style', css);
    // the document ignores trailing blanks unless a letter follows them
    return text.endsWith(' ') ? lengthOf(`${text}M`) - lengthOf('M') : lengthOf(text);
  }

  width(text: string, size: string, weight: string, family: string): number {
    return this.length(text, FontCss.write({ size, weight, family }));
  }

  release(): void {
    this._root.remove();
    // Forgotten along with the root, else later texts would be measured in an element outside the
    // document.
    this._node = null;
  }

  private _createNode(): SVGTextContentElement {
    const node = SVG.createSVGNode('text');
    this._root.hold(node);
    return node;
  }
}

export default DocumentRuler;

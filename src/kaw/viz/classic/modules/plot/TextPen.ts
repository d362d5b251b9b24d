import type { Box } from '../../../../ui/dom/Geometry.ts';
import type Manager from '../../style/Manager.ts';
import TextUtils from '../../util/TextUtils.ts';

const STYLE = {
  'font-size': '12px',
  'font-weight': 'normal',
  'font-family': "'Open Sans',Arial,Helvetica,sans-serif",
};

/** Measures and writes the texts of one part of a plot, in the style that its class has. */
export class TextPen {
  /** What a manifest declares for such a part. */
  static readonly STYLE = STYLE;

  private readonly _styles: Manager | undefined;
  private readonly _name: string;

  constructor(styles: Manager | undefined, name: string) {
    this._styles = styles;
    this._name = name;
  }

  get lineHeight(): number {
    return this.measure('Tag').height;
  }

  /** The box of a text, seen from its baseline. */
  measure(text: string): Box {
    const style = this._style();
    return TextUtils.fastMeasure(
      text,
      style['font-size'],
      style['font-weight'],
      style['font-family'],
    );
  }

  /** Of a line whose middle lies there. */
  baseline(middle: number): number {
    const { y, height } = this.measure('Tag');
    return middle - y - height / 2;
  }

  /** As much of the text as has room. What is cut has the whole text as its title. */
  write(node: Element, text: string, width: number): void {
    const declarations = Object.entries(this._style());

    for (const [name, value] of declarations) {
      node.setAttribute(name, value);
    }
    node.textContent = '';
    const css = declarations.map((pair) => pair.join(':')).join(';');
    TextUtils.ellipsis(text, node, width, css, { dropsStumps: true });
  }

  private _style(): typeof STYLE {
    return { ...STYLE, ...this._styles?.query(this._name) };
  }
}

export default TextPen;

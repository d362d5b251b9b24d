import SVG from '../../../../framework/common/util/SVG.ts';

const outOfSight = 'position:absolute;top:-1000px;z-index:-9000;width:1px;height:1px';

/** An SVG root out of sight, for elements that have to be in the document to be measured. */
export class HiddenRoot {
  private _root: Element | null = null;

  /** The element stays until the root is removed. */
  hold(element: Element): void {
    if (!this._root) {
      this._root = SVG.createSVGNode('svg');
      this._root.setAttribute('style', outOfSight);
      document.body.appendChild(this._root);
    }
    this._root.appendChild(element);
  }

  remove(): void {
    this._root?.remove();
    this._root = null;
  }
}

export default HiddenRoot;

/*
 * Measures and draws one text in the style that the style manager has for it. getPreferredSize
 * tells the room it wants, while render works with the width that the base class holds; that
 * starts at 0, so no title appears until a width is set. A hidden or empty title takes no room and
 * gets no text.
 */
import type ElementStyle from '../style/ElementStyle.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import TextUtils from '../util/TextUtils.ts';
import type { PreferredSize } from './layout/types.ts';
import Supplement from './Supplement.ts';
import propertyZone, { type PropertyZone } from './util/propertyZone.ts';

interface Properties {
  visible?: boolean;
  text?: string | null;
  alignment?: 'left' | 'center' | 'right';
}

/** By alignment: the text's anchor, and the share of the width that lies before it. */
const PLACES = {
  left: { anchor: 'start', share: 0 },
  center: { anchor: 'middle', share: 0.5 },
  right: { anchor: 'end', share: 1 },
};

/** The chart's title: one line, which is cut where it is too long. */
export class Title extends Supplement<Properties> {
  private _group: NodeSelection | undefined;

  getPreferredSize(): PreferredSize {
    const { visible, text } = this._properties;

    if (!visible || !text) {
      return { minWidth: 0, maxWidth: 0, minHeight: 0, maxHeight: 0 };
    }
    const { width, height } = TextUtils.measure(text, this._style().toString());
    // The width may shrink to 0 because render cuts the text to fit; the height may not, so its
    // minimum equals its maximum.
    return { minWidth: 0, maxWidth: width, minHeight: height, maxHeight: height };
  }

  override render(selection: NodeSelection): void {
    this._group = selection;
    const { visible, text, alignment = 'center' } = this._properties;
    const texts = visible && text && this._width > 0 ? [text] : [];
    const style = this._style();
    // With a width of 400, center gives x = 400 * 0.5 = 200 and right gives 400. An alignment that
    // PLACES does not have, null included, is drawn centred.
    const { anchor, share } = PLACES[alignment] ?? PLACES.center;

    selection
      .selectAll('.v-title')
      .join('text', texts, { class: 'viz-title-label v-title' })
      .attr('x', this._width * share)
      .attr('text-anchor', anchor)
      .call((label) => style.toAttrs(label))
      .each((content, _index, _group, node) => {
        TextUtils.ellipsis(content, node, this._width, style.toString());
        // If the measured top is -12, y becomes 12, which brings the upper edge of the text to 0
        // in the group.
        node.setAttribute('y', String(-TextUtils.measure(content, style.toString()).y));
      });
  }

  /** Where the title is on the screen. */
  getPropertyZone(): PropertyZone[] {
    return propertyZone('title', this._group?.select('.v-title'));
  }

  /**
   * Needs a style manager in the context; the constructor also accepts a context without one.
   */
  private _style(): ElementStyle {
    return this._styleManager!.query('v-title')!;
  }
}

export default Title;

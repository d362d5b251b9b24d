/*
 * Makes a renderer for data labels: it looks up the properties for an item and answers undefined
 * if there are none, else a group with the text, the icon, both or neither. The text is placed at
 * the origin of the group, and addIcon sets the icon in relation to the measured text.
 */
import type { ParameterEntry, Parameters } from '../../chart/adapters/renderer/RendererInfoBase.ts';
import fontOf from './fontOf.ts';
import getPropertiesByCtx, { type Item } from './getPropertiesByCtx.ts';
import Icon from './Icon.ts';
import SVG from './SVG.ts';

interface LabelItem extends Item {
  text: string;
  styles: Record<string, unknown>;
  horizontal?: boolean;
  dataPointWidth: number;
  dataPointHeight: number;
}

const GAP = 5;
/** Of the thickness of the data point. */
const ICON_SIZE = 0.8;

/** Draws data labels with fonts of their own, and with icons. */
const DataLabelRendererGenerator = {
  name: 'dataLabelRenderer',

  fn:
    (entries: readonly ParameterEntry[]) =>
    (item: LabelItem): SVGElement | undefined => {
      const paras = getPropertiesByCtx(item, entries);
      if (!paras) {
        return undefined;
      }
      const label = SVG.create('g');
      if (paras.textVisible !== false) {
        const text = SVG.create('text', label);
        const style = SVG.toCSSText(fontOf(paras));
        text.textContent = item.text;
        if (style) {
          text.setAttribute('style', style);
        }
      }
      // A size of 0 means no icon. It has to be caught here, because addIcon would take 0 for a
      // missing size and use the default.
      if (paras.iconVisible === true && paras.iconSVG && paras.iconSize !== 0) {
        addIcon(label, item, paras);
      }
      return label;
    },
};

/** Beside the text where bars lie, else above it. */
function addIcon(label: SVGElement, item: LabelItem, paras: Parameters): void {
  const icon = new Icon(paras.iconSVG);
  const [thickness, side] = item.horizontal
    ? [item.dataPointHeight, icon.getHeight()]
    : [item.dataPointWidth, icon.getWidth()];
  // A bar 50 thick and an icon side of 100 give 50 * 0.8 / 100 = 0.4. An icon without a size gives
  // no usable scale, but then it is not drawn.
  const scale = (thickness * (paras.iconSize || ICON_SIZE)) / side;

  if (icon.isVisible() && thickness) {
    const group = SVG.create('g', label);
    icon.render(group, scale, paras.iconColor);
    // Without text there is nothing to keep clear of, and the icon gets no offset.
    if (paras.textVisible !== false) {
      const text = SVG.measureText(item.text, fontOf(paras, item.styles));
      const [left, top] = [icon.getX() * scale, icon.getY() * scale];
      const [width, height] = [icon.getWidth() * scale, icon.getHeight() * scale];
      // Taking off left and top makes up for the icon's own origin. Beside a text that starts at 0
      // and is 30 wide, the icon begins at 35, centred on the height of the text.
      const [x, y] = item.horizontal
        ? [text.x + text.width + GAP - left, text.y + (text.height - height) / 2 - top]
        : [text.x + (text.width - width) / 2 - left, text.y - GAP - top - height];
      group.setAttribute('transform', `translate(${x},${y})`);
    }
  }
  icon.destroy();
}

export default DataLabelRendererGenerator;

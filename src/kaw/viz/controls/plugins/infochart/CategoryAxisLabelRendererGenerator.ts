/*
 * Makes a draw function for axis labels that also carries getPreferredSize, which tells how much
 * room a label needs. Both look up the properties for the item and answer undefined if there are
 * none. The sizes and the drawing share the same CSS text, icon share and gap, so a change to one
 * has to be made in the other, or labels no longer fit their cells.
 */
import type { PropertyTree } from '../../../framework/core/options.ts';
import type { ParameterEntry, Parameters } from '../../chart/adapters/renderer/RendererInfoBase.ts';
import fontOf from './fontOf.ts';
import getPropertiesByCtx, { type Item } from './getPropertiesByCtx.ts';
import Icon from './Icon.ts';
import SVG from './SVG.ts';

interface LabelItem extends Item {
  text: string;
  styles: PropertyTree;
  position: string;
  rotated?: boolean;
  /** Degrees. */
  rotationAngle?: number;
}

interface SizeRequest extends LabelItem {
  /** The room along the axis. */
  size: number;
}

/** Its point lies half way up the label, at the end that `align` names. */
interface DrawnLabel extends LabelItem {
  x: number;
  y: number;
  align: 'start' | 'middle' | 'end';
  maxLength: number;
  size: { width: number; height: number };
}

interface LabelSize {
  cellWidth: number;
  cellHeight: number;
  rotated?: boolean;
}

const MARGIN = 5;
/**
 * Between icon and text.
 */
const GAP = 3;
/** Of the room of the label. */
const ICON_SIZE = 0.5;

const isUpright = (position: string) => position === 'top' || position === 'bottom';

/** Draws the labels of category axes with fonts of their own, and with icons. */
const CategoryAxisLabelRendererGenerator = {
  name: 'categoryAxisLabelRenderer',

  fn(entries: readonly ParameterEntry[]) {
    const draw = (item: DrawnLabel): SVGElement | undefined => {
      const paras = getPropertiesByCtx(item, entries);
      return paras && drawLabel(item, paras);
    };
    return Object.assign(draw, {
      autoHide: () => true,

      _buildCssString,

      getPreferredSize(item: SizeRequest): LabelSize | undefined {
        const paras = getPropertiesByCtx(item, entries);
        if (!paras) {
          return undefined;
        }
        return paras.iconVisible === true ? sizeWithIcon(item, paras) : sizeOfText(item, paras);
      },
    });
  },
};

function _buildCssString(styles: PropertyTree, paras: Parameters): string {
  // The style names become CSS names, and color becomes fill, which is what paints SVG text. Names
  // without a value are left out of the string.
  const { color, fontFamily, fontSize, fontStyle, fontWeight } = styles;
  const font = fontOf(paras, {
    fill: color,
    'font-family': fontFamily,
    'font-size': fontSize,
    'font-style': fontStyle,
    'font-weight': fontWeight,
  });
  return ['fill', 'font-family', 'font-size', 'font-style', 'font-weight']
    .filter((name) => font[name])
    .map((name) => `${name}:${font[name]};`)
    .join('');
}

function sizeOfText(item: SizeRequest, paras: Parameters): LabelSize {
  if (paras.textVisible === false) {
    return { cellWidth: 0, cellHeight: 0 };
  }
  const { width, height } = SVG.measureText(item.text, _buildCssString(item.styles, paras));
  // Labels on the left are never turned, however long; the others are turned when the text is
  // wider than the room.
  if (item.position === 'left') {
    return { cellWidth: width + MARGIN, cellHeight: height };
  }
  return width > item.size
    ? { cellWidth: height + MARGIN, cellHeight: width, rotated: true }
    : { cellWidth: width, cellHeight: height + MARGIN };
}

function sizeWithIcon(item: SizeRequest, paras: Parameters): LabelSize | undefined {
  const share = paras.iconSize === undefined ? ICON_SIZE : paras.iconSize;
  // Written as a negation so that a share that is not a number is turned away along with 0 and
  // negative ones.
  if (!paras.iconSVG || !(share > 0)) {
    return undefined;
  }
  const { size } = item;
  // With a room of 40 and the usual share of 0.5 this is 5 + 20 = 25.
  const icon = MARGIN + size * share;
  const rotated = !!item.rotated;
  const text =
    paras.textVisible !== false && SVG.measureText(item.text, _buildCssString(item.styles, paras));

  if (!isUpright(item.position)) {
    // The icon and the text lie side by side: an icon part of 25 and a text 60 wide need 25 + 3 +
    // 60 = 88.
    return { cellWidth: icon + (text ? GAP + text.width : 0), cellHeight: size, rotated };
  }
  if (!text) {
    return { cellWidth: size, cellHeight: icon, rotated };
  }
  const isTurned = text.width > size;
  // A turned text takes up its width in height. In a room of 40, a text 60 by 12 is turned and the
  // cell is 88 high; one 30 by 12 stays level and needs 40.
  const length = isTurned ? text.width : text.height;
  return { cellWidth: size, cellHeight: icon + GAP + length, rotated: rotated || isTurned };
}

/** The icon lies next to the axis, and the text beyond it. */
function drawLabel(item: DrawnLabel, paras: Parameters): SVGElement {
  const label = SVG.create('g');
  const style = _buildCssString(item.styles, paras);
  const hasText = paras.textVisible !== false;
  // A hidden text counts as 0 by 0, so the icon's place below can be worked out the same way.
  const text = hasText ? SVG.measureText(item.text, style) : { width: 0, height: 0 };
  const icon = paras.iconVisible === true && paras.iconSVG ? new Icon(paras.iconSVG) : undefined;
  const share = paras.iconSize === undefined ? ICON_SIZE : paras.iconSize;
  const isAcross = isUpright(item.position);
  const room = isAcross ? item.size.width : item.size.height;
  // This is 0 when there is no icon to draw, and then the text is not moved either.
  const side = icon?.isVisible() && share > 0 ? room * share : 0;
  const beyond = side > 0 ? side + GAP : 0;

  if (icon && side > 0) {
    // The longer side fills the space and the proportions stay: an icon of 200 by 100 with a side
    // of 20 becomes 20 by 10.
    const scale = side / Math.max(icon.getWidth(), icon.getHeight());
    const [width, height] = [icon.getWidth() * scale, icon.getHeight() * scale];
    const holder = SVG.create('g', label);
    // Across, the icon is centred on the point. Otherwise it ends there if the label is aligned to
    // its end, and begins there if not.
    const left = isAcross ? item.x - width / 2 : item.align === 'end' ? item.x - width : item.x;
    // Across, the icon starts where the top of the text would be, and the text moves down by the
    // same amount as the icon and the gap take.
    const top = isAcross ? item.y - text.height / 2 : item.y - height / 2;
    icon.render(holder, scale, paras.iconColor);
    const [x, y] = [left - icon.getX() * scale, top - icon.getY() * scale];
    holder.setAttribute('transform', `translate(${x},${y})`);
  }
  icon?.destroy();

  if (hasText) {
    // A label aligned to its end grows to the left, so its text moves left past the icon.
    const away = item.align === 'end' ? -beyond : beyond;
    const [x, y] = isAcross ? [item.x, item.y + beyond] : [item.x + away, item.y];
    const node = SVG.createTextNode(item.text, style, false, item.maxLength);
    if (node instanceof SVGElement) {
      node.setAttribute('x', String(x));
      node.setAttribute('y', String(y));
      // The point lies half way up the label, so the text is centred on y and not set on its
      // baseline.
      node.setAttribute('dominant-baseline', 'central');
      node.setAttribute('text-anchor', item.align);
      if (item.rotated) {
        // Turned anticlockwise about its own anchor, so that point stays where it is. An angle of
        // 0 is kept; only a missing one becomes 90.
        node.setAttribute('transform', `rotate(-${item.rotationAngle ?? 90} ${x} ${y})`);
      }
      label.append(node);
    }
  }
  return label;
}

export default CategoryAxisLabelRendererGenerator;

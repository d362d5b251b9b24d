import { Color, type ColorSource } from '../../../base/color/Color.ts';
import type EffectManager from './EffectManager.ts';
import markerPath from './markerPath.ts';
import updateGraph from './updateGraph.ts';

/** A colour from another: each channel times the factor, plus the constant. */
export interface ColorTransform {
  factor: number;
  constant: number;
}

/** How marks show that they are selected or under the pointer. */
export interface HighlightProperties {
  attributeOpacityName: string;
  /** The attribute from whose colour the border gets its own. */
  attributeColorName: string;
  /** Of a selected mark; one under the pointer has twice that. */
  strokeWidth: number;
  selectedOpacity: number;
  /** Of marks that are not selected while others are. */
  unSelectedOpacity: number;
  /** Puts the attributes of the bag back when a mark is no longer selected. */
  recoveryOldAttributes: boolean;
  recoveryPropsBag?: Readonly<Record<string, string | number>>;
  hoverBorderColor?: string;
  selectedBorderColor?: string;
}

type Nodes = Element | readonly Element[];

const defaults = (): HighlightProperties => ({
  attributeOpacityName: 'fill-opacity',
  attributeColorName: 'fill',
  strokeWidth: 1,
  selectedOpacity: 1,
  unSelectedOpacity: 0.4,
  recoveryOldAttributes: false,
});

/**
 * Draws marks, and gives them the looks of their states. A plot that wants another look than the usual
 * one changes `highlightProperties` right before a call, and resets them right after.
 */
const DrawUtil = {
  updateGraph,
  createMarkerData: markerPath,

  highlightProperties: defaults(),

  resetHighlightProperties(): void {
    DrawUtil.highlightProperties = defaults();
  },

  /** The look of marks under the pointer, or else of selected ones. */
  nodesHighlight(
    nodes: Nodes,
    transform: ColorTransform,
    effects: EffectManager | null | undefined,
    isHover?: boolean,
  ): void {
    const width = DrawUtil.highlightProperties.strokeWidth * (isHover ? 2 : 1);

    for (const node of [nodes].flat()) {
      DrawUtil.nodeHighlight(node, transform, width, effects, isHover);
    }
  },

  nodeHighlight(
    node: Element,
    transform: ColorTransform,
    strokeWidth: number,
    effects: EffectManager | null | undefined,
    isHover?: boolean,
  ): void {
    const { hoverBorderColor, selectedBorderColor, selectedOpacity, attributeOpacityName } =
      DrawUtil.highlightProperties;
    if (!effects) {
      return;
    }

    const isFixed = hoverBorderColor !== undefined || selectedBorderColor !== undefined;
    const own = () =>
      DrawUtil.rgb2Hex(
        DrawUtil.colorLinerTransform(effects, transform, DrawUtil.getColorString(node)),
      );
    const stroke = isFixed ? (isHover ? hoverBorderColor : selectedBorderColor) : own();
    write(node, { stroke, 'stroke-width': strokeWidth });
    if (!isHover) {
      write(node, { [attributeOpacityName]: selectedOpacity });
    }
  },

  /** Marks that stay selected only lose the look of the pointer. Others grey out unless none is left. */
  nodesUnhighlight(nodes: Nodes, isStillSelected?: boolean, isNoneSelected?: boolean): void {
    const properties = DrawUtil.highlightProperties;
    const { strokeWidth, selectedBorderColor, selectedOpacity, unSelectedOpacity } = properties;
    const opacity = isNoneSelected ? selectedOpacity : unSelectedOpacity;
    const saved = properties.recoveryOldAttributes && properties.recoveryPropsBag;
    const plain = saved || { stroke: 'none', [properties.attributeOpacityName]: opacity };
    const selected = { 'stroke-width': strokeWidth, stroke: selectedBorderColor };

    for (const node of [nodes].flat()) {
      write(node, isStillSelected ? selected : plain);
    }
  },

  /** The colour of a mark; of a gradient the last one. */
  getColorString(node: Element, attribute?: string): string | null {
    const color = node.getAttribute(attribute ?? DrawUtil.highlightProperties.attributeColorName);
    const [, id] = /url\("?#([^)"]*)/.exec(color ?? '') ?? [];
    const gradient = id ? node.ownerDocument.getElementById(id) : null;

    return gradient?.querySelector('stop:last-of-type')?.getAttribute('stop-color') ?? color;
  },

  colorLinerTransform(
    effects: EffectManager,
    { factor, constant }: ColorTransform,
    color: ColorSource | null,
  ): Color {
    const { r, g, b, a } = effects.color2rgba(color);
    const [red, green, blue] = [r, g, b].map((channel) =>
      Math.round(Math.min(Math.max(channel * factor + constant, 0), 255)),
    );
    return effects.rgba(red, green, blue, a);
  },

  rgb2Hex: (color: ColorSource | null): string => Color.parse(color).toHex(),
};

/** An absent value leaves the attribute as it is. */
function write(node: Element, attributes: Readonly<Record<string, string | number | undefined>>) {
  for (const [name, value] of Object.entries(attributes)) {
    if (value !== undefined) {
      node.setAttribute(name, String(value));
    }
  }
}

export default DrawUtil;

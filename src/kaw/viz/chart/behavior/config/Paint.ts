import Selection, { type Values } from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { NodeData } from '../../components/plots/types.ts';

/** A colour, a function of the point's own colour such as "darken(20%)", or one in code. */
export type ColorSetting = string | ((own: string) => string | null | undefined) | null;

export interface Stroke {
  visible?: boolean;
  color?: ColorSetting;
  width?: number | string | null;
}

/** What a look leaves unset is as the plot drew it. */
export interface Look {
  color?: ColorSetting;
  opacity?: number | null;
  stroke?: Stroke;
}

export type PointState = 'selected' | 'deselected' | 'hover' | 'normal';

export interface Colors {
  /** What the given setting makes of the own colour; missing where it gives none. */
  customizedColor?: string;
  defaultColor?: string;
}

export interface ColorOptions {
  /** In place of the node's own colour. */
  base?: string | null;
  drawingEffect?: string;
}

interface Overwritten {
  drawn: string | null;
  written: string | null;
}

/** The attributes that were painted over, by element and name. */
const overwritten = new WeakMap<Element, Map<string, Overwritten>>();

/** Paints the state of a data point over what the plot drew, and takes it off again. */
const Paint = {
  /** A fresh record. What stands out is opaque unless set otherwise, since its group may be dimmed. */
  look(service: InteractionService, state: PointState): Look {
    if (state === 'normal') {
      return {};
    }
    const look = service.getProperties().get<Look | undefined>(`interaction.${state}`) ?? {};
    return state === 'deselected' ? look : { ...look, opacity: look.opacity ?? 1 };
  },

  /** The state of a point that is not under the pointer. */
  restingState(service: InteractionService, node: Element): PointState {
    if (node.classList.contains(Constants.CSS.CLASS.DATAPOINTSELECTED)) {
      return 'selected';
    }
    return service.shouldUseDeselectedColor() ? 'deselected' : 'normal';
  },

  /** Gives the node's shapes of these tags, such as "path, rect", a border. */
  drawStroke(
    service: InteractionService,
    node: Element,
    tags: string,
    stroke: Stroke | null | undefined,
    defaultWidth = 1,
  ): void {
    const colors = stroke?.visible ? Paint.getColors(service, node, stroke.color) : undefined;
    const border = {
      stroke: colors?.customizedColor ?? colors?.defaultColor,
      'stroke-width': colors && Paint.getWidth(stroke?.width, defaultWidth),
    };

    for (const shape of shapesOf(node, tags)) {
      if (!isOutline(node, shape)) {
        Paint.set(shape, border);
      }
    }
  },

  /** Gives those shapes a colour and an opacity. A custom renderer's keep their colours. */
  drawFill(service: InteractionService, node: Element, tags: string, look: Look): void {
    const isCustom = Boolean(service.getProperties().get('plotArea.markerRenderer'));
    const color = isCustom ? undefined : Paint.getColors(service, node, look.color).customizedColor;
    const opacity = look.opacity ?? undefined;
    const data = DataGraphics.getData<NodeData>(node);

    for (const shape of shapesOf(node, tags)) {
      Paint.set(shape, { 'fill-opacity': opacity, 'stroke-opacity': opacity });
      if (data?.pattern !== 'noFill') {
        Paint.set(shape, { fill: color && fillOf(service, color, data) });
      } else if (isOutline(node, shape)) {
        Paint.set(shape, { stroke: color });
      }
    }
  },

  /** The own colour is that of the node's data, or else the stroke with which it was drawn. */
  getColors(
    service: InteractionService,
    node: Element | null,
    setting: ColorSetting | undefined,
    { base, drawingEffect }: ColorOptions = {},
  ): Colors {
    const effects = service.getEffectManager();
    const own = base ?? (node && ownColorOf(node));
    const given = typeof setting === 'function' ? own && setting(own) : setting;
    const paint = (fillColor: string | null | undefined) =>
      fillColor ? effects.register({ fillColor, drawingEffect }) : undefined;

    if (typeof given !== 'string' || !given) {
      return { defaultColor: paint(own) };
    }
    const customized = effects.isColorProp(given)
      ? own && effects.parseColorProperty(given, own)
      : NameColorUtils.convertColor(given);
    return { customizedColor: paint(customized), defaultColor: paint(own) };
  },

  /** In pixels. The ratio makes up for a scale with which the shape is drawn. */
  getWidth(width: Stroke['width'], defaultWidth: number, ratio = 1): number {
    const given = Number.parseFloat(String(width));
    return (given >= 0 ? given : defaultWidth) * ratio;
  },

  /** Writes attributes. Null removes one, and undefined brings back what the plot drew. */
  set(element: Element, attributes: Values): void {
    const known = overwritten.get(element) ?? new Map<string, Overwritten>();
    const selection = new Selection(element as SVGElement);

    for (const [name, value] of Object.entries(attributes)) {
      if (value !== undefined) {
        const written = value === null ? null : String(value);
        const present = element.getAttribute(name);

        known.set(name, { drawn: drawnValue(element, name, present), written });
        overwritten.set(element, known);
        if (written !== present) {
          selection.attr(name, written);
        }
      } else if (known.has(name)) {
        selection.attr(name, drawnValue(element, name));
        known.delete(name);
      }
    }
  },
};

/** A point has one or two; walking to them costs far less than a query. */
function shapesOf(parent: Element, tags: string): Element[] {
  const shapes: Element[] = [];

  for (let child = parent.firstElementChild; child; child = child.nextElementSibling) {
    shapes.push(...(tags.split(', ').includes(child.localName) ? [child] : shapesOf(child, tags)));
  }
  return shapes;
}

/** A value other than the one last painted is the plot's, which updates its shapes in place. */
function drawnValue(
  element: Element,
  name: string,
  present = element.getAttribute(name),
): string | null {
  const known = overwritten.get(element)?.get(name);
  return known && known.written === present ? known.drawn : present;
}

function ownColorOf(node: Element): string | null {
  return DataGraphics.getData<NodeData>(node)?.color ?? drawnValue(node, 'stroke');
}

/** The stroke of an outline is its colour; the border goes on the transparent twin after it. */
function isOutline(node: Element, shape: Element): boolean {
  const isHollow = DataGraphics.getData<NodeData>(node)?.pattern === 'noFill';
  return isHollow && shape.nextElementSibling !== null;
}

/** With the point's hatch and the plot's gradient. */
function fillOf(service: InteractionService, fillColor: string, data?: NodeData): string {
  return service.getEffectManager().register({
    fillColor,
    drawingEffect: service.getProperties().get('plotArea.drawingEffect'),
    patternEffect: data?.pattern,
    isNegative: data?.isNegative,
    direction: service.isHorizontal() ? 'vertical' : 'horizontal',
    graphType: typeof data?.shape === 'string' ? data.shape : undefined,
  });
}

export default Paint;

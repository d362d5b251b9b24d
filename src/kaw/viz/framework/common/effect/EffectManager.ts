/**
 * The paints of one chart: turns a wanted fill into the value of a "fill" or "stroke" attribute,
 * defining each gradient and pattern once, and resolves colour functions such as "darken(20%)".
 */

import { Color, type ColorSource } from '../../../../base/color/Color.ts';
import { Selection } from '../svg/Selection.ts';
import ColorUtils from '../util/ColorUtils.ts';
import guid from '../util/guid.ts';
import DefaultEffects, { type DrawingEffect } from './DefaultEffects.ts';
import DefaultPattern, { type PatternBuilder } from './DefaultPattern.ts';

export interface FillRequest {
  fillColor?: ColorSource | null;
  drawingEffect?: string | null;
  /** "nonFill" means no fill at all. */
  patternEffect?: string | null;
  /** "sector", the name of a marker shape, or another kind of shape. */
  graphType?: string;
  direction?: string;
  /** The outer radius of a sector. */
  radius?: number;
  isNegative?: boolean;
  /** Of a pattern's drawing. */
  opacity?: number;
}

/** What a chart template says about paints. Its tables go before the default ones. */
export interface EffectTemplate {
  drawingEffects?: Record<string, DrawingEffect>;
  patternEffects?: Record<string, PatternBuilder>;
  /** A placeholder chart, drawn without colours. */
  isGhost?: boolean;
}

const colorFunctions = ['darken', 'lighten', 'desaturate', 'greyscale'] as const;

export class EffectManager {
  private readonly _effectIds = new Map<string, string>();
  private readonly _colorPropertyCache = new Map<string, string | null>();
  private _container: Element | null = null;
  private _template: EffectTemplate = {};
  private _enableGhostEffect = false;

  /** The "defs" element of the chart. Without one, every fill is a plain colour. */
  container(definitions: Element | null): void {
    if (definitions !== this._container) {
      this._effectIds.clear();
    }
    this._container = definitions;
  }

  setTemplate(template: EffectTemplate | null | undefined): void {
    if (template !== this._template) {
      this._effectIds.clear();
    }
    this._template = template ?? {};
    this._enableGhostEffect = Boolean(template?.isGhost);
  }

  /** The paint for a fill. References pass only when they point into the picture. */
  register(request: FillRequest): string {
    request.drawingEffect ||= 'normal';
    if (request.patternEffect === 'nonFill') {
      return 'transparent';
    }

    if (typeof request.fillColor === 'string') {
      if (ColorUtils.isLocalReference(request.fillColor)) {
        return request.fillColor;
      }
      const text = request.fillColor.toLowerCase();
      if (text === 'transparent' || text === 'none') {
        return text;
      }
      request.fillColor = text;
    }

    const id = this._definitionFor(request);
    return id ? `url(#${id})` : this._plainPaint(request.fillColor);
  }

  isColorProp(value: unknown): boolean {
    return typeof value === 'string' && colorFunctions.some((name) => value.includes(name));
  }

  /** The colour that a colour function makes of the base; any other value stands for itself. */
  parseColorProperty(value: string, base?: string | null): string | null {
    const key = `${value}/${base}`;
    let color = this._colorPropertyCache.get(key);
    if (color === undefined) {
      const name = colorFunctions.find((candidate) => value.includes(candidate));
      const percent = Number.parseFloat(value.slice(value.indexOf('(') + 1)) || 0;
      color = name ? this[name](base, percent) : this.color2rgba(value);
      this._colorPropertyCache.set(key, color);
    }
    return color;
  }

  darken(base: ColorSource | null | undefined, percent: number): string {
    return this.lighten(base, -percent);
  }

  lighten(base: ColorSource | null | undefined, percent: number): string {
    return String(Color.parse(base).shifted({ lightness: percent / 100 }));
  }

  desaturate(base: ColorSource | null | undefined, percent: number): string {
    return String(Color.parse(base).shifted({ saturation: -percent / 100 }));
  }

  greyscale(base: ColorSource | null | undefined): string {
    return this.desaturate(base, 100);
  }

  /** The colour as an "rgba" text; null for an empty one. */
  color2rgba(source: ColorSource | null | undefined): string | null {
    if (!source) {
      return null;
    }
    const isClear = source === 'transparent' || source === 'none';
    const color = Color.parse(source);
    return ColorUtils.rgbToString(color.channels(), 'rgba', isClear ? 0 : color.a);
  }

  destroy(): void {
    this._effectIds.clear();
    this._colorPropertyCache.clear();
    this._container = null;
    this._template = {};
  }

  /** The id of the pattern or gradient that the request needs, if it needs one. */
  private _definitionFor(request: FillRequest): string | undefined {
    const container = this._container;
    const key = container && cacheKeyOf(request);
    if (!key) {
      return undefined;
    }

    let id = this._effectIds.get(key);
    if (id === undefined) {
      const element = this._buildPattern(request) ?? this._buildEffect(request);
      if (element) {
        container.appendChild(element);
      }
      // that a request needs no definition is worth remembering too
      id = element?.getAttribute('id') ?? '';
      this._effectIds.set(key, id);
    }
    return id;
  }

  private _buildPattern(request: FillRequest): Element | undefined {
    const { patternEffect: name, opacity, isNegative, direction } = request;
    const build =
      entryOf(this._template.patternEffects, name) ?? entryOf<PatternBuilder>(DefaultPattern, name);
    if (typeof build !== 'function') {
      return undefined;
    }
    const fillColor = this._colorOf(request.fillColor);
    return build(`${name}${guid()}`, { fillColor, opacity, isNegative, direction });
  }

  private _buildEffect(request: FillRequest): Element | undefined {
    const { drawingEffect: name, graphType, radius, direction } = request;
    const effect =
      entryOf(this._template.drawingEffects, name) ?? entryOf(DefaultEffects.drawingEffects, name);
    const own = entryOf(effect, graphType);
    const build = own === undefined ? effect?.default : own;
    if (typeof build !== 'function') {
      return undefined;
    }

    const built = build(this._colorOf(request.fillColor), { radius, direction });
    const element = built instanceof Selection ? built.node : built;
    element?.setAttribute('id', `${name}${guid()}`);
    return element ?? undefined;
  }

  private _plainPaint(source: FillRequest['fillColor']): string {
    const isReady = typeof source === 'string' && !this._enableGhostEffect && hexForm.test(source);
    return isReady ? source : this._colorOf(source).toString();
  }

  private _colorOf(source: FillRequest['fillColor']): Color {
    const color = Color.parse(source);
    return this._enableGhostEffect ? color.shifted({ saturation: -1 }) : color;
  }
}

const hexForm = /^#\w*$/;

function cacheKeyOf(request: FillRequest): string | null {
  const { drawingEffect, graphType, fillColor, patternEffect, isNegative, direction } = request;
  if (drawingEffect === 'normal' && !patternEffect && !graphType) {
    return null;
  }
  const color = typeof fillColor === 'string' ? fillColor : Color.parse(fillColor);
  const radius = graphType === 'sector' ? request.radius : '';
  return [drawingEffect, graphType, color, patternEffect, !!isNegative, direction, radius].join(
    '_',
  );
}

/** Names come from card data, so what the table inherits is no entry. */
function entryOf<T>(table: Record<string, T> | undefined, name?: string | null): T | undefined {
  return table && name && Object.hasOwn(table, name) ? table[name] : undefined;
}

export default EffectManager;

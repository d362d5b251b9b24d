import '../library.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import IconPool from '../../../../ui/core/IconPool.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import draw, { type Attributes } from './drawing/draw.ts';
import fitText, { type FittedText } from './drawing/fitText.ts';
import roundRectPath, { type RoundRect } from './drawing/roundRectPath.ts';
import styleAttribute from './drawing/styleAttribute.ts';
import type { Graph } from './Graph.ts';

const SVG = 'http://www.w3.org/2000/svg';

export interface Drawing {
  /** Without it, the markup is the answer. */
  renderManager?: RendererInterface | null | undefined;
}

export interface CopyDrawing extends Drawing {
  /** Ends the ids of a further drawing of the same element. */
  idSufix?: string | undefined;
}

export interface TextDrawing extends Drawing {
  attributes?: Attributes | undefined;
  text?: string | null | undefined;
  /** With false, the caller closes the element. */
  close?: boolean | undefined;
}

export interface IconDrawing extends Drawing {
  icon: string | null | undefined;
  attributes?: Attributes | undefined;
}

const STATUS_CLASSES = new Set(['Warning', 'Error', 'Success', 'Information']);

/**
 * The means by which the elements of a graph draw themselves, and by which applications draw the content of
 * their own nodes. Each writes through a render manager, and without one answers its markup.
 */
export abstract class SvgBase extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.SvgBase', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        abstract: true,
        properties: {
          /** An `ElementStatus`, or the key of one of the graph's statuses. */
          status: { type: 'string', group: 'Appearance' },
        },
      },
      renderer: null,
    });
  }

  constructor(...args: Arguments<SvgBase>) {
    super(...args);
  }

  /** Makes the ids of a further drawing of the element its own, as that in a map. */
  declare _idSuffix: string | undefined;

  /** An element with these attributes. */
  _renderControl(
    tag: string,
    attributes: Attributes,
    close = true,
    renderManager?: RendererInterface | null,
  ): string {
    return draw.on(renderManager, (rm) => draw.element(rm, tag, { attributes, close }));
  }

  /** Opens an element of the page. */
  _renderHtmlElement(
    tag: string,
    styles: Attributes | null,
    attributes: Attributes = {},
    renderManager?: RendererInterface | null,
  ): string {
    const style = draw.styleText(styles);
    return this._renderControl(tag, { ...attributes, style }, false, renderManager);
  }

  /** A style attribute; with `isBare`, its content alone. */
  _convertToStyle(styles: Attributes | null | undefined, extraStyle = '', isBare = false): string {
    const text = styles ? draw.styleText(styles) + extraStyle : '';
    return isBare ? text : styleAttribute.wrap(text);
  }

  _renderText({ attributes, text, close, renderManager }: TextDrawing): string {
    return draw.on(renderManager, (rm) =>
      draw.element(rm, 'text', { attributes: this._appendTextAnchor(attributes), text, close }),
    );
  }

  /** The text in a part of its own, which can be measured alone. */
  _renderSpanText(attributes: Attributes & Drawing, text: string): string {
    const { renderManager, ...others } = attributes;
    return draw.on(renderManager, (rm) => {
      this._renderText({ attributes: others as Attributes, close: false, renderManager: rm });
      draw.element(rm, 'tspan', { text });
      rm.close('text');
    });
  }

  /** An icon of the icon font; an unknown one draws nothing. */
  _renderIcon({ icon, attributes, renderManager }: IconDrawing): string {
    const info = IconPool.getIconInfo(icon);
    return info ? this._renderText({ attributes, text: info.content, renderManager }) : '';
  }

  _renderHtmlIcon(
    icon: string | null | undefined,
    classes?: string | null,
    idSuffix?: string | null,
    style?: string | null,
    title?: string | null,
    renderManager?: RendererInterface | null,
  ): string {
    const info = IconPool.getIconInfo(icon);
    if (!info) {
      return '';
    }
    const attributes = {
      id: idSuffix && this._getPartId(idSuffix),
      title,
      'aria-label': title,
      class: `kawSuiteUiCommonsNetworkGraphIcon ${classes ?? ''}`,
      style: styleAttribute.unwrap(style),
    };
    const font = draw.styleText({ 'font-family': info.fontFamily && `'${info.fontFamily}'` });
    return draw.on(renderManager, (rm) => {
      draw.element(rm, 'div', { attributes, close: false });
      draw.element(rm, 'span', { attributes: { style: font }, text: info.content });
      rm.close('div');
    });
  }

  _renderRoundRect(
    options: RoundRect & Drawing & { style?: string; class?: string; id?: string },
  ): string {
    const { style, class: names, id, renderManager } = options;
    const attributes = { d: this._renderRoundRectPath(options), style, class: names, id };
    return this._renderControl('path', attributes, true, renderManager);
  }

  _renderRoundRectPath(rect: RoundRect): string {
    return roundRectPath(rect);
  }

  /** Writes the text into an element of the document, and answers whether its end had to go. */
  _createText(element: SVGTextElement, options: FittedText): boolean {
    return fitText(element, options);
  }

  /** An element of a picture from one that was parsed as part of a page. */
  _convertToSvg($element: JQuery): SVGElement {
    return toSvg(this, $element[0]);
  }

  _createElement<Tag extends keyof SVGElementTagNameMap>(
    tag: Tag,
    attributes: Attributes = {},
  ): SVGElementTagNameMap[Tag] {
    const element = document.createElementNS(SVG, tag);
    for (const [name, value] of Object.entries(attributes)) {
      if (value !== undefined && value !== null) {
        element.setAttribute(name, String(value));
      }
    }
    return element;
  }

  /** A text with the glyph of the icon; empty for an unknown one. */
  _createIcon(attributes: Attributes, icon: string, fontSize: number): SVGTextElement {
    const info = IconPool.getIconInfo(icon);
    const element = this._createElement('text', { 'font-size': `${fontSize}px`, ...attributes });
    if (info) {
      element.setAttribute('font-family', info.fontFamily);
      element.textContent = info.content;
    }
    return element;
  }

  /** From right to left, a text begins at its right end; it shall reach from x to the right there too. */
  _appendTextAnchor(attributes: Attributes = {}): Attributes {
    return this._getGraph()?._bIsRtl && !attributes['text-anchor']
      ? { ...attributes, 'text-anchor': 'end' }
      : attributes;
  }

  _getStatusClass(status = this.getStatus()): string {
    return status && STATUS_CLASSES.has(status) ? ` kawSuiteUiCommonsNetworkElement${status} ` : '';
  }

  /** Runs the drawing on the render manager, or answers its markup. */
  _draw({ renderManager, idSufix }: CopyDrawing, drawing: (rm: RendererInterface) => void): string {
    this._idSuffix = idSufix;
    try {
      return draw.on(renderManager, drawing);
    } finally {
      this._idSuffix = undefined;
    }
  }

  /** The id of what is being drawn. */
  _getElementId(): string {
    return this.getId() + (this._idSuffix ?? '');
  }

  _getPartId(suffix: string): string {
    return `${this._getElementId()}-${suffix}`;
  }

  _getGraph(): Graph | null {
    const parent = this.getParent();
    return parent?.isA('kaw.suite.ui.commons.networkgraph.Graph') ? (parent as Graph) : null;
  }
}
export default SvgBase;

function toSvg(base: SvgBase, source: Element): SVGElement {
  const name = source.localName === 'clippath' ? 'clipPath' : source.localName;
  const attributes = Array.from(source.attributes, (each) => [each.name, each.value]);
  const element: SVGElement = base._createElement(name as 'g', Object.fromEntries(attributes));
  for (const child of source.childNodes) {
    element.append(child instanceof Element ? toSvg(base, child) : child.cloneNode());
  }
  return element;
}

import type { Size } from '../../../../ui/dom/Geometry.ts';
import Geometry from '../../../../ui/dom/Geometry.ts';
import LangManager from '../../common/lang/LangManager.ts';
import Selection from '../../common/svg/Selection.ts';
import TitleUtil from '../../common/util/TitleUtil.ts';
import UADetector from '../../common/util/UADetector.ts';
import type PropertyManager from '../../property/PropertyManager.ts';

export type LayerKind = 'overlay' | 'interaction';

// Styles are written as whole texts: the document parses each write.
const CONTAINER_STYLE =
  'height:100%;width:100%;position:relative;font-size:10px;box-sizing:border-box;' +
  '-moz-box-sizing:border-box;-ms-box-sizing:border-box;-webkit-box-sizing:border-box;' +
  '-moz-user-select:none;-webkit-user-select:none;-webkit-tap-highlight-color:rgba(0,0,0,0)';
const ROOT_STYLE =
  'left: 0px; top: 0px; height: 100%; width: 100%; display: block; cursor: default;';
const NO_ROOM = 'left:0px;top:0px;height:0px;width:0px;position:absolute';

/**
 * The document nodes of one chart. The root element is always the first child of the root container:
 * the host cuts the picture out by that place.
 */
export class ChartNodes {
  readonly rootContainer: Selection<HTMLElement>;
  readonly rootElement: Selection;
  /** Where gradients and patterns go; a chart that draws into a div has none. */
  readonly definitions?: Selection<SVGDefsElement>;
  readonly tooltipContainer: Selection<HTMLElement>;
  readonly layers = new Map<LayerKind, Selection<HTMLElement>>();

  private readonly _id: string;
  private readonly _titleGroup?: Selection;

  /** The nodes of a sketch have no container. */
  constructor(container: HTMLElement | undefined, id: string, isDiv: boolean, size: Size) {
    const touch = UADetector.isWindowsSurface() ? ';touch-action:none' : '';
    const labelledBy = `${id}-title`;

    this._id = id;
    this.rootContainer = Selection.create('div', {
      id,
      class: 'v-info',
      style: CONTAINER_STYLE + touch,
      'aria-labelledby': isDiv ? labelledBy : null,
    });
    this.rootElement = this.rootContainer.append(isDiv ? 'div' : 'svg', {
      class: 'v-m-root',
      style: ROOT_STYLE,
      'aria-labelledby': isDiv ? null : labelledBy,
    });
    if (!isDiv) {
      this.definitions = this.rootElement.append('defs');
      this._titleGroup = this.rootElement.append('g', { class: 'v-m-desc-title' });
    }
    this.tooltipContainer = this.rootContainer.append('div', {
      class: 'v-m-tooltip-container',
      style: NO_ROOM,
    });

    container?.appendChild(this.rootContainer.node);
    this._tellTooltips(
      !container || (size.width && size.height) ? size : Geometry.boxOf(this.rootContainer.node),
    );
  }

  resize(size: Size): void {
    this.rootContainer.styles({ width: `${size.width}px`, height: `${size.height}px` });
    this.fillContainer();
    this._tellTooltips(size);
    for (const layer of this.layers.values()) {
      layer.styles({ width: 0, height: 0 }).attrs({ width: 0, height: 0 });
    }
  }

  fillContainer(): void {
    this.rootElement
      .styles({ width: '100%', height: '100%', display: 'block' })
      .attrs({ width: '100%', height: '100%' });
  }

  /** The picture says it itself, since it is shown apart from its page. */
  setDirection(isRTL: boolean): void {
    this.rootElement.attr('direction', isRTL ? 'rtl' : null);
  }

  /** Tells assistive technology what kind of chart this is and what it shows. */
  describe(typeName: string | undefined, properties: PropertyManager): void {
    const isStill = properties.get('interaction.noninteractiveMode');
    const more = isStill && properties.get('general.accDescription');
    const name = (typeName && LangManager.get(typeName)) || 'Chart';
    const role = `${isStill ? 'A Noninteractive' : 'An Interactive'} ${name}`;
    const title = properties.get('title.visible')
      ? `. Chart title is ${TitleUtil.getTextShow(properties.get('title.text'))}. `
      : ' ';

    this.rootElement.attrs({
      focusable: true,
      tabIndex: -1,
      role: 'graphics-object',
      'aria-roledescription': role,
    });
    const group = this._titleGroup;
    const element = group?.children()[0] ?? group?.append('title', { id: `${this._id}-title` });
    element?.text(role + title + (more ? `${more}. ` : ''));
  }

  /** The element into which a customization draws; it lies between the chart and the tooltips. */
  addLayer(kind: LayerKind): void {
    if (!this.layers.has(kind)) {
      const layer = this.rootContainer.insert('div', this.tooltipContainer, {
        class: `${this._id}-custom-${kind} v-custom-${kind}-Layer`,
        style: `${NO_ROOM};display:block`,
      });
      this.layers.set(kind, layer);
    }
  }

  removeLayers(): void {
    for (const layer of this.layers.values()) {
      layer.remove();
    }
    this.layers.clear();
  }

  remove(): void {
    this.rootElement.remove();
    this.tooltipContainer.remove();
    this.rootContainer.remove();
  }

  private _tellTooltips({ width, height }: Size): void {
    this.tooltipContainer.attrs({ actualWidth: width, actualHeight: height });
  }
}

export default ChartNodes;

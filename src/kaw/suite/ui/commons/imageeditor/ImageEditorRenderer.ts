/*
 * Writes the markup around and over an edited picture: a text for the empty state, handles for
 * resizing, an SVG that shades what is outside of the crop area, and the crop area with its lines
 * and handles. One rendering writes the parts for all modes and shapes, and class names on the
 * root and on the parts let the style sheet choose among them. Masks and filters are found through
 * ids derived from the editor's id, so several editors can be on one page. The functions at the
 * end build the handles and the childless SVG elements for the methods above, and no state is kept
 * between calls.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import getText from '../util/getText.ts';
import type { ImageEditor } from './ImageEditor.ts';
import resizeHandles, { type HandlePosition } from './viewport/resizeHandles.ts';
import zoneRenderer, { type Zone } from './zoneRenderer.ts';

const CLASS = 'kawSuiteUiCommonsImageEditor';

/**
 * The values become ends of class names: Ellipse gives
 * kawSuiteUiCommonsImageEditorCropItemEllipse. Renaming one here takes a change of the style sheet
 * too.
 */
type ItemType = 'Rectangle' | 'Ellipse' | 'CustomShape';

interface Handle {
  /** What is drawn: corners are two bars. */
  pieces: string[];
  /** The crop areas that have it: the corners of an ellipse would stand beside it. */
  items: ItemType[];
}

const corner: Handle = { pieces: ['Horizontal', 'Vertical'], items: ['Rectangle', 'CustomShape'] };
const horizontal: Handle = {
  pieces: ['Horizontal'],
  items: ['Rectangle', 'Ellipse', 'CustomShape'],
};
/**
 * Shares the items array with horizontal, so a change made in place would reach both.
 */
const vertical: Handle = { ...horizontal, pieces: ['Vertical'] };

/**
 * The bar runs along the edge it belongs to: n and s lie on horizontal edges, w and e on vertical
 * ones. Objects are shared between positions and must not be changed for one alone.
 */
const handles: Record<HandlePosition, Handle> = {
  nw: corner,
  ne: corner,
  sw: corner,
  se: corner,
  n: horizontal,
  s: horizontal,
  w: vertical,
  e: vertical,
};

type Point = [x: number, y: number];

/**
 * Writes what lies over the picture. The canvas comes to it after the rendering. What a mode doesn't need
 * is hidden by the style sheet.
 */
const ImageEditorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, editor: ImageEditor): void {
    // The Empty class is written at every rendering, whether there is a picture or not, because
    // the canvas isn't part of this markup.
    rm.openStart('div', editor).class(CLASS).class(`${CLASS}Empty`);
    // The mode Default, for example, gives the class kawSuiteUiCommonsImageEditorModeDefault.
    rm.class(`${CLASS}Mode${editor.getMode()}`);
    if (editor.getCustomShapeLoaded()) {
      rm.class(`${CLASS}ModeCropCustomShapeLoaded`);
    }
    rm.openEnd();
    // The parts are called on the object by name and not through this, so they also work when
    // passed on as plain functions, as renderZone does. A renderer that copies them and replaces
    // one doesn't change what this method calls.
    ImageEditorRenderer.renderNoData(rm);
    rm.openStart('div', editor.getId('canvasInnerContainer'));
    // A div has no tab stop and no meaning for screen readers, so both are given here, together
    // with a label.
    rm.attr('tabindex', '0').attr('role', 'img');
    rm.attr('aria-label', getText('IMGEDITOR_RATIO_SOURCE'))
      .class(`${CLASS}CanvasInnerContainer`)
      .openEnd();
    ImageEditorRenderer.renderTransformHandlers(rm);
    ImageEditorRenderer.renderSvgOverlay(rm, editor);
    ImageEditorRenderer.renderCropArea(rm, editor);
    rm.close('div').close('div');
  },

  renderNoData(rm: RendererInterface): void {
    const text = getText('IMGEDITOR_NO_IMAGE');
    rm.openStart('div').class(`${CLASS}NoData`).openEnd();
    rm.openStart('div').attr('tabindex', '0').attr('aria-label', text);
    rm.class(`${CLASS}NoDataText`).openEnd().text(text).close('div');
    rm.close('div');
  },

  renderTransformHandlers(rm: RendererInterface): void {
    rm.openStart('div').class(`${CLASS}TransformHandlers`).openEnd();
    for (const position of resizeHandles.POSITIONS) {
      ImageEditorRenderer.renderTransformHandler(rm, position);
    }
    rm.close('div');
  },

  renderTransformHandler(rm: RendererInterface, position: HandlePosition): void {
    // Without items no crop class is added, as these handles belong to the picture. Their bars
    // still come from the table.
    renderHandler(rm, position, []);
  },

  /** Darkens what lies outside of the crop area. The white silhouette outlines the custom shape. */
  renderSvgOverlay(rm: RendererInterface, editor: ImageEditor): void {
    const mask = editor.getId('overlayMask');
    rm.openStart('svg').class(`${CLASS}Overlay`).attr('aria-hidden', 'true').openEnd();
    // With these units, 100% refers to the whole SVG and not to the box of the masked group.
    rm.openStart('mask', mask).attr('maskUnits', 'userSpaceOnUse');
    rm.attr('x', '0').attr('y', '0').attr('width', '100%').attr('height', '100%').openEnd();
    // White keeps what is masked and black removes it. This white ground keeps the shade
    // everywhere, and the shapes after it cut the hole.
    renderShape(rm, 'rect', { width: '100%', height: '100%', fill: 'white' });
    // No fill is given, and the default of SVG is black. Place and size are left out too, so the
    // ids are the way to reach these shapes later.
    renderShape(rm, 'rect', {}, editor.getId('overlayMaskRect'), 'CropItemRectangle');
    renderShape(rm, 'ellipse', {}, editor.getId('overlayMaskEllipse'), 'CropItemEllipse');
    renderSilhouette(rm, editor.getId('overlayMaskCustomBlack'));
    rm.close('mask');
    // The mask covers the entire group, so the white silhouette is cut by it as well. The shade is
    // drawn after the silhouette and lies over it.
    rm.openStart('g').attr('mask', `url(#${mask})`).openEnd();
    renderSilhouette(rm, editor.getId('overlayMaskCustomWhite'));
    renderShape(rm, 'rect', { width: '100%', height: '100%' }, undefined, 'OverlayShade');
    rm.close('g').close('svg');
  },

  renderCropArea(rm: RendererInterface, editor: ImageEditor): void {
    // The same ellipse in two units: half is in fractions of a box, for the mask, and middle in
    // percent of the SVG, for the visible outline.
    const half = { cx: '0.5', cy: '0.5', rx: '0.5', ry: '0.5' };
    const middle = { cx: '50%', cy: '50%', rx: '50%', ry: '50%' };
    const outline = { fill: 'transparent', 'stroke-width': '1', stroke: 'white' };

    rm.openStart('div').class(`${CLASS}CropInnerRectangle`).openEnd();
    rm.openStart('svg').class(`${CLASS}CropSvg`).attr('aria-hidden', 'true').openEnd();
    rm.openStart('defs').openEnd();
    rm.openStart('mask', editor.getId('thirdsMask'));
    // The box is that of the group of third lines. These run from 0 to 100 percent in both
    // directions, so 1 by 1 is the whole crop area, and with an ellipse the lines end at its edge.
    rm.attr('maskContentUnits', 'objectBoundingBox').openEnd();
    const whole = { fill: 'white', width: '1', height: '1' };
    renderShape(rm, 'rect', whole, undefined, 'CropItemRectangle');
    renderShape(rm, 'ellipse', { fill: 'white', ...half }, undefined, 'CropItemEllipse');
    rm.close('mask');
    // The names tell where a shadow falls. The y axis points down, so 2 moves it to the bottom and
    // -2 to the top.
    ImageEditorRenderer.renderShadowFilter(rm, editor.getId('bottomShadow'), 0, 2);
    ImageEditorRenderer.renderShadowFilter(rm, editor.getId('topShadow'), 0, -2);
    ImageEditorRenderer.renderShadowFilter(rm, editor.getId('rightShadow'), 2, 0);
    ImageEditorRenderer.renderShadowFilter(rm, editor.getId('leftShadow'), -2, 0);
    rm.close('defs');
    renderShape(rm, 'ellipse', { ...outline, ...middle }, undefined, 'CropItemEllipse');
    ImageEditorRenderer.renderRectBorders(rm, editor);
    ImageEditorRenderer.renderThirdLines(rm, editor);
    rm.close('svg');
    ImageEditorRenderer.renderCropAreaDragHandler(rm, editor);
    ImageEditorRenderer.renderCropAreaResizeHandlers(rm);
    rm.close('div');
  },

  /** A blurred copy of what is drawn, moved by that. */
  renderShadowFilter(rm: RendererInterface, id: string, dx: number, dy: number): void {
    // The region is given in the units of the SVG because a straight horizontal or vertical line
    // has a box without height or width. A region relative to that box would be empty, and the
    // line would vanish.
    rm.openStart('filter', id).attr('x', '0').attr('y', '0').attr('width', '100%');
    rm.attr('height', '100%').attr('filterUnits', 'userSpaceOnUse').openEnd();
    renderShape(rm, 'feGaussianBlur', { in: 'SourceAlpha', stdDeviation: '2', result: 'blur' });
    renderShape(rm, 'feOffset', { in: 'blur', result: 'offOut', dx, dy });
    // The first input lies over the second, so the line stays sharp above its shadow.
    renderShape(rm, 'feBlend', { in: 'SourceGraphic', in2: 'offOut', mode: 'normal' });
    rm.close('filter');
  },

  /** Every shadow falls inwards. */
  renderRectBorders(rm: RendererInterface, editor: ImageEditor): void {
    // The ellipse is left out, having its own outline.
    rm.openStart('g').class(`${CLASS}CropItemRectangle`).class(`${CLASS}CropItemCustomShape`);
    rm.openEnd();
    // The lines go clockwise from the top left corner. The top edge takes bottomShadow, as its
    // inner side is below it, and the right edge takes leftShadow.
    ImageEditorRenderer.renderCropLine(rm, editor, 'bottomShadow', 0, 0, 100, 0);
    ImageEditorRenderer.renderCropLine(rm, editor, 'leftShadow', 100, 0, 100, 100);
    ImageEditorRenderer.renderCropLine(rm, editor, 'topShadow', 100, 100, 0, 100);
    ImageEditorRenderer.renderCropLine(rm, editor, 'rightShadow', 0, 100, 0, 0);
    rm.close('g');
  },

  renderThirdLines(rm: RendererInterface, editor: ImageEditor): void {
    rm.openStart('g').class(`${CLASS}CropThirds`);
    rm.attr('mask', `url(#${editor.getId('thirdsMask')})`).openEnd();
    // Two lines at about 33.3 and 66.7 percent, first upright ones and then, in the next loop,
    // level ones.
    for (const place of [100 / 3, 200 / 3]) {
      ImageEditorRenderer.renderCropLine(rm, editor, 'rightShadow', place, 0, place, 100);
    }
    for (const place of [100 / 3, 200 / 3]) {
      ImageEditorRenderer.renderCropLine(rm, editor, 'bottomShadow', 0, place, 100, place);
    }
    rm.close('g');
  },

  /** From one point to another, in percent of the crop area. */
  renderCropLine(
    rm: RendererInterface,
    editor: ImageEditor,
    shadow: string,
    ...[x1, y1, x2, y2]: [...Point, ...Point]
  ): void {
    // Percentages let the lines follow the crop area when its size changes, without another
    // rendering.
    const ends = { x1: `${x1}%`, y1: `${y1}%`, x2: `${x2}%`, y2: `${y2}%` };
    const filter = `url(#${editor.getId(shadow)})`;
    renderShape(rm, 'line', { filter, ...ends }, undefined, 'CropLine');
  },

  renderCropAreaDragHandler(rm: RendererInterface, editor: ImageEditor): void {
    rm.openStart('div').class(`${CLASS}DragHandlerContainer`).openEnd();
    rm.renderControl(editor._getCropAreaDragIcon());
    rm.close('div');
  },

  renderCropAreaResizeHandlers(rm: RendererInterface): void {
    for (const position of resizeHandles.POSITIONS) {
      ImageEditorRenderer.renderCropAreaResizeHandler(rm, position);
    }
  },

  renderCropAreaResizeHandler(rm: RendererInterface, position: HandlePosition): void {
    // So nw gets the classes of the rectangle and the custom shape, while n gets that of the
    // ellipse too.
    renderHandler(rm, position, handles[position].items);
  },

  /** For subclasses: the editor itself has no zones. */
  renderZone(rm: RendererInterface, _editor: ImageEditor, zone: Zone): void {
    zoneRenderer.renderZone(rm, zone, ImageEditorRenderer.renderTransformHandlers);
  },

  renderStrokeRect: zoneRenderer.renderStrokeRect,
};

/**
 * Serves the handles of the picture and of the crop area alike. The items come from the caller,
 * but the bars depend on the position alone: two for nw, one for n.
 */
function renderHandler(rm: RendererInterface, position: HandlePosition, items: ItemType[]): void {
  rm.openStart('div').class(`ui-resizable-${position}`).class(`${CLASS}HandlerContainer`);
  for (const item of items) {
    rm.class(`${CLASS}CropItem${item}`);
  }
  rm.openEnd();
  for (const piece of handles[position].pieces) {
    rm.openStart('div').class(`${CLASS}Handler`).class(`${CLASS}Handler${piece}`).openEnd();
    rm.close('div');
  }
  rm.close('div');
}

function renderShape(
  rm: RendererInterface,
  tag: string,
  attributes: Record<string, string | number>,
  id?: string,
  name?: string,
): void {
  // Classes and attributes have to be written between openStart and openEnd. An id that is left
  // out gives an element without one.
  rm.openStart(tag, id);
  if (name) {
    rm.class(CLASS + name);
  }
  for (const [attribute, value] of Object.entries(attributes)) {
    rm.attr(attribute, value);
  }
  rm.openEnd().close(tag);
}

/** Stretched over the crop area, as the shape will be when it is cut out. */
function renderSilhouette(rm: RendererInterface, id: string): void {
  // No source is written, so the image shows nothing until one is set on the element with this id.
  renderShape(rm, 'image', { preserveAspectRatio: 'none' }, id, 'CropItemCustomShape');
}

export default ImageEditorRenderer;

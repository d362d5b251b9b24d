/*
 * Writes a simple shape as an svg with up to three copies of its element: one in the mask, one
 * filled, one for the outline. The mask takes one of two forms, a gradient with a hard edge or a
 * polygon, and _useGradient decides which. The update methods change the rendered elements in
 * place, found by the id suffixes used in render, so that a step of an animation needs no new
 * rendering. Suffixes must therefore match on both sides.
 */
import cssTypes from '../../../../ui/core/cssTypes.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { SimpleShape } from './SimpleShape.ts';
import ThemingUtil from './util/ThemingUtil.ts';

/** By the angle in which the filling grows: from where to where the gradient runs. */
const VECTORS: Readonly<Record<number, readonly number[]>> = {
  0: [0, 1, 0, 0],
  90: [1, 0, 0, 0],
  180: [0, 0, 0, 1],
  270: [0, 0, 1, 0],
};
/**
 * Serves as the class prefix too, by which _updateDomColor finds the class to remove.
 */
const FILL = 'fillSemanticColor';
const STROKE = 'strokeSemanticColor';

/** A filled copy of the shape shows as far as its mask lets it, and the outline lies above. */
const SimpleShapeRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, shape: SimpleShape): void {
    // Without a filling type there is no mask, and the filled copy shows whole.
    const isMasked = shape.getFillingType() !== 'None';
    rm.openStart('svg', shape).attr('xmlns', 'http://www.w3.org/2000/svg');
    rm.attr('preserveAspectRatio', shape._buildPreserveAspectRatioAttribute());
    rm.attr('overflow', 'visible');
    if (shape._internalViewBox) {
      rm.attr('viewBox', shape._internalViewBox);
    }
    rm.openEnd();
    if (isMasked) {
      writeMask(rm, shape);
    }

    openShape(rm, shape, 'shape');
    writeColor(rm, 'fill', FILL, shape.getDisplayedFillColor());
    if (isMasked) {
      rm.attr('mask', `url(#${shape.getId('mask')})`);
    }
    for (const [name, value] of Object.entries(shape._style ?? {})) {
      rm.style(name, value);
    }
    // The filled copy gets no stroke, so the outline comes from the second copy alone and is not
    // cut by the mask.
    closeShape(rm.attr('stroke-width', 0), shape);

    // Transparent, not "none": by default SVG counts such an area as painted, so a tap inside the
    // outline still hits the shape.
    openShape(rm, shape, 'shape-border').attr('fill', 'transparent');
    writeColor(rm, 'stroke', STROKE, shape._getCssStrokeColor());
    closeShape(rm.attr('stroke-width', shape.getStrokeWidth()), shape);
    rm.close('svg');
  },

  /** A colour with a meaning is a class, in place of the former one. */
  _updateDomColor(shape: SimpleShape, color: string | undefined): void {
    // Before the first rendering there is no element; without a colour the former one stays.
    const element = shape.getDomRef('shape');
    if (!element || !color) {
      return;
    }
    for (const name of [...element.classList].filter((one) => one.startsWith(FILL))) {
      element.classList.remove(name);
    }
    if (ThemingUtil.isSemantic(color)) {
      element.classList.add(FILL + color);
    } else if (cssTypes.isColor(color)) {
      element.setAttribute('fill', color);
    }
  },

  _updateDomGradient(shape: SimpleShape, value: number): void {
    // Both stops move together, which keeps the edge hard.
    for (const stop of shape.getDomRef('gradient')?.children ?? []) {
      stop.setAttribute('offset', String(value / 100));
    }
  },

  _updateDomPolygon(shape: SimpleShape, value: number): void {
    // Where no polygon was rendered, the optional call also skips computing the points.
    shape.getDomRef('polygon')?.setAttribute('points', shape._getPolygonPoints(value));
  },
};

export default SimpleShapeRenderer;

/**
 * Leaves the tag open so that the caller can add attributes; closeShape must follow.
 */
function openShape(rm: RendererInterface, shape: SimpleShape, id: string): RendererInterface {
  const { tag, attributes } = shape._getSimpleShapeElement();
  rm.openStart(tag, shape.getId(id));
  for (const [name, value] of Object.entries(attributes)) {
    // Leaves out what is not set, such as the "d" of an empty path, but writes a 0.
    if (value !== null) {
      rm.attr(name, value);
    }
  }
  return rm;
}

function closeShape(rm: RendererInterface, shape: SimpleShape): void {
  rm.openEnd().close(shape._getSimpleShapeElement().tag);
}

function writeColor(
  rm: RendererInterface,
  attribute: string,
  semanticClass: string,
  color: string | undefined,
): void {
  if (color && ThemingUtil.isSemantic(color)) {
    rm.class(semanticClass + color);
  } else if (color && cssTypes.isColor(color)) {
    rm.attr(attribute, color);
  }
}

function writeMask(rm: RendererInterface, shape: SimpleShape): void {
  const value = shape.getDisplayedValue();
  rm.openStart('defs').openEnd();
  if (shape._useGradient()) {
    writeGradient(rm, shape, value);
  }
  rm.openStart('mask', shape.getId('mask')).openEnd();
  if (shape._useGradient()) {
    openShape(rm, shape, 'mask-shape').attr('stroke', 'white').attr('stroke-width', 0);
    closeShape(rm.attr('fill', `url(#${shape.getId('gradient')})`), shape);
  } else {
    // For a path not yet rendered these points come from an empty box and are replaced after
    // rendering.
    rm.openStart('polygon', shape.getId('polygon')).attr('points', shape._getPolygonPoints(value));
    rm.attr('fill', 'white').openEnd().close('polygon');
  }
  rm.close('mask').close('defs');
}

function writeGradient(rm: RendererInterface, shape: SimpleShape, value: number): void {
  // The lookup finds an entry because _useGradient lets only multiples of 90 through, already
  // brought below 360.
  const vector = VECTORS[shape.computeLinearFillingAngle()];
  rm.openStart('linearGradient', shape.getId('gradient'));
  for (const [index, name] of ['x1', 'y1', 'x2', 'y2'].entries()) {
    rm.attr(name, vector[index]);
  }
  rm.openEnd();
  // Two stops at one offset make an edge without a blend. At angle 0 and value 30, the lowest 30
  // percent are white and show, and the rest is hidden.
  for (const color of ['white', 'transparent']) {
    rm.openStart('stop')
      .attr('offset', value / 100)
      .attr('stop-color', color)
      .openEnd()
      .close('stop');
  }
  rm.close('linearGradient');
}

/*
 * Writes a custom shape as an svg element, with its paints in front and its parts after them in
 * the order in which the shape holds them. Attributes have to be written between openStart and
 * openEnd, so the optional viewBox is decided before the element is opened fully.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { CustomShape } from './CustomShape.ts';
import type { Paint } from './util/parseDrawing.ts';

const CustomShapeRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, shape: CustomShape): void {
    rm.openStart('svg', shape).attr('version', '1.1').attr('xmlns', 'http://www.w3.org/2000/svg');
    if (shape._viewBox) {
      rm.attr('viewBox', shape._viewBox);
    }
    rm.attr('preserveAspectRatio', shape._buildPreserveAspectRatioAttribute());
    rm.attr('x', shape.getX()).attr('y', shape.getY());
    rm.attr('width', shape.getWidth()).attr('height', shape.getHeight()).openEnd();
    // Without paints there is no defs element at all.
    if (shape._paints.length > 0) {
      rm.openStart('defs').openEnd();
      writePaints(rm, shape._paints);
      rm.close('defs');
    }
    for (const part of shape._getShapes()) {
      rm.renderControl(part);
    }
    rm.close('svg');
  },
};

export default CustomShapeRenderer;

function writePaints(rm: RendererInterface, paints: readonly Paint[]): void {
  for (const { tag, attributes, children } of paints) {
    // The id is handed to openStart and therefore left out of the loop over the attributes, which
    // would write it twice.
    const id = attributes.find(([name]) => name === 'id')?.[1];
    rm.openStart(tag, id);
    for (const [name, value] of attributes.filter(([one]) => one !== 'id')) {
      rm.attr(name, value);
    }
    rm.openEnd();
    // Children are written before their parent is closed, which keeps the nesting of the drawing
    // at any depth. An empty list ends the recursion.
    writePaints(rm, children);
    rm.close(tag);
  }
}

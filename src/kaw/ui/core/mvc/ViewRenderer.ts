/*
 * Writes a view as one div around its controls; addDisplayClass is kept apart so that
 * XMLViewRenderer can use it, between openStart and openEnd.
 */
import type { RendererInterface } from '../rendering/RendererInterface.ts';
import type { View } from './View.ts';

const ViewRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, view: View): void {
    rm.openStart('div', view).class('kawUiView');
    ViewRenderer.addDisplayClass(rm, view);
    rm.style('width', view.getWidth()).style('height', view.getHeight()).openEnd();
    for (const control of view.getContent()) {
      rm.renderControl(control);
    }
    rm.close('div');
  },

  addDisplayClass(rm: RendererInterface, view: View): void {
    // The default width "100%" with a height of null does not get the class.
    if (view.getDisplayBlock() || (view.getWidth() === '100%' && view.getHeight() === '100%')) {
      rm.class('kawUiViewDisplayBlock');
    }
  },
};

export default ViewRenderer;

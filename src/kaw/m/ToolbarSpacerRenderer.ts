/*
 * Writes a spacer as one empty `div`, either with a fixed width or with the class for a flexible
 * one.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ToolbarSpacer } from './ToolbarSpacer.ts';

const ToolbarSpacerRenderer = {
  apiVersion: 2,
  flexClass: 'kawMTBSpacerFlex',

  render(rm: RendererInterface, spacer: ToolbarSpacer): void {
    const width = spacer.getWidth();
    rm.openStart('div', spacer).class('kawMTBSpacer');
    // A width of `2rem` gives the style and no flex class; an empty width gives the flex class.
    rm.class(width ? '' : ToolbarSpacerRenderer.flexClass).style('width', width);
    rm.openEnd().close('div');
  },
};

export default ToolbarSpacerRenderer;

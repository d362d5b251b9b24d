/*
 * Draws the container as two nested divs: the outer one takes the container's own width and
 * height, the inner one holds what the shown UI component renders, or stays empty without one.
 */
import type { ComponentContainer } from './ComponentContainer.ts';
import type { RendererInterface } from './rendering/RendererInterface.ts';

const ComponentContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: ComponentContainer): void {
    const [width, height] = [container.getWidth(), container.getHeight()];
    rm.openStart('div', container).style('width', width).style('height', height);
    rm.class('kawUiComponentContainer').openEnd();

    rm.openStart('div', container.getId('uiarea'));
    rm.style('width', fill(width)).style('height', fill(height)).openEnd();
    container._getShownComponent()?.render(rm);
    rm.close('div').close('div');
  },
};

export default ComponentContainerRenderer;

/**
 * '300px' gives '100%'; null, '' and 'auto' give undefined.
 */
function fill(size: string | null): string | undefined {
  return size && size !== 'auto' ? '100%' : undefined;
}

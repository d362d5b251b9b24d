/*
 * Writes the container's root element and renders the current page into it. Pages other than the
 * current one go to the render manager's cleanup instead, so they stay out of the markup. Derived
 * renderers can add attributes while the root tag is still open, and content before the page.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { NavContainer } from './NavContainer.ts';
import transitions from './navContainer/transitions.ts';
import writeTooltip from './shared/writeTooltip.ts';

const NavContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: NavContainer): void {
    const height = container.getHeight();
    rm.openStart('div', container).class('kawMNav');
    // A height of 100% becomes an empty style value, while other heights are written as they are.
    rm.style('width', container.getWidth()).style('height', height === '100%' ? '' : height);
    this.renderAttributes(rm, container);
    writeTooltip(rm, container);
    rm.openEnd();
    this.renderBeforeContent(rm, container);

    const current = container.getCurrentPage();
    for (const page of container.getPages()) {
      if (page === current) {
        // The hidden class has to come off first, or a page that still carries it would be
        // rendered with it.
        rm.renderControl(page.removeStyleClass(transitions.HIDDEN));
      } else {
        rm.cleanupControlWithoutRendering(page);
      }
    }
    rm.close('div');
  },

  /** Hooks of derived renderers. */
  renderAttributes(_rm: RendererInterface, _container: NavContainer): void {},
  renderBeforeContent(_rm: RendererInterface, _container: NavContainer): void {},
};

export default NavContainerRenderer;

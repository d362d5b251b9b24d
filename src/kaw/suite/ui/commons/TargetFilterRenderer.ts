/*
 * Draws the circle with the four quadrants, the link and count in its centre, and the panel and
 * variants beside it.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { TargetFilter } from './TargetFilter.ts';

const TargetFilterRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, filter: TargetFilter): void {
    // Leaves the div open, so each call needs a close of its own further down.
    const open = (name: string, id?: string) =>
      rm.openStart('div', id).class(`kawSuiteUiTF${name}`).openEnd();

    rm.openStart('div', filter).class('kawSuiteUiTF').openEnd();
    open('OuterCont');
    open('OuterCircle');
    open('VerticalLine');
    rm.close('div');
    // Document order, which differs from the index that the control uses for a quadrant.
    for (const index of [1, 0, 3, 2]) {
      rm.renderControl(filter._aQuadrants[index]);
    }
    rm.close('div');
    open('CentralCircle', filter.getId('center'));
    open('CentralTopLabel');
    rm.renderControl(filter._panel.showSelectedLink).close('div');
    // After the count, this closes the central circle and then the outer container.
    rm.renderControl(filter._countDisplay).close('div').close('div');

    open('RightPanel');
    rm.renderControl(filter._panel.panel).close('div');
    open('VM');
    rm.renderControl(filter._variants.control).close('div').close('div');
  },
};

export default TargetFilterRenderer;

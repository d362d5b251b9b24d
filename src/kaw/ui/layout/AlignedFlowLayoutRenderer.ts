/*
 * Writes the root with the cells of the visible items first, then the end item, then the spacers.
 * The layout measures this DOM afterwards and relies on that order: the root's first child stands
 * for the first row, and the last spacer is the one sized for the end item.
 */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { AlignedFlowLayout } from './AlignedFlowLayout.ts';

const AlignedFlowLayoutRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, layout: AlignedFlowLayout): void {
    const items = layout._getItems();
    const openCell = (kind: string) =>
      rm
        .openStart('div')
        .class(kind)
        .style('flex-basis', layout.getMinItemWidth())
        .style('max-width', layout.getMaxItemWidth())
        .openEnd();

    rm.openStart('div', layout).class('kawUiAFLayout').openEnd();
    for (const item of layout.getContent()) {
      if (item.getVisible()) {
        openCell('kawUiAFLayoutItem').renderControl(item).close('div');
      } else {
        rm.cleanupControlWithoutRendering(item);
      }
    }
    if (layout.getEndContent().length) {
      rm.openStart('div', layout.getId('endItem')).class('kawUiAFLayoutEnd');
      // Beside items it leaves the flow and is put in its corner by the reflow; alone, it stays in
      // the flow.
      rm.style('position', items.length ? 'absolute' : '').openEnd();
      for (const control of layout.getEndContent()) {
        rm.renderControl(control);
      }
      rm.close('div');
    }
    // With 5 items of at least 192px on a 1920px page, that is min(10, 4) = 4 spacers. A single
    // item still gets one.
    for (let count = layout.computeNumberOfSpacers(); count > 0; count--) {
      openCell('kawUiAFLayoutSpacer').close('div');
    }
    rm.close('div');
  },
};

export default AlignedFlowLayoutRenderer;

/*
 * Writes a header cell as a root element with one child for each side that has an item. Empty
 * sides are dropped first, and the remaining ones settle the layout class, the label references
 * and the children.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { HeaderCell } from './HeaderCell.ts';

const HeaderCellRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, cell: HeaderCell): void {
    const sides = [
      { name: 'West', item: cell.getWest() },
      { name: 'North', item: cell.getNorth() },
      { name: 'East', item: cell.getEast() },
      { name: 'South', item: cell.getSouth() },
    ].filter(({ item }) => item);
    // The first letters of the filled sides, in the fixed order above: with West and South filled,
    // both children get the class WS.
    const layout = sides.map(({ name }) => name[0]).join('');
    const labels = sides.map(({ name }) => {
      const id = cell.getId(name.toLowerCase());
      return name === 'South' ? id : `${id} `;
    });

    rm.openStart('div', cell).class('kawSuiteUiCommonsHeaderCell');
    rm.style('height', cell.getHeight()).attr('role', 'presentation');
    rm.attr('aria-live', 'assertive').attr('aria-labelledby', labels.join('')).openEnd();
    for (const { name, item } of sides) {
      // The filter above has removed empty sides, which the type doesn't show, hence the
      // assertion.
      const content = item!.getContent();
      rm.openStart('div', cell.getId(name.toLowerCase()));
      rm.class(layout).class(`kawSuiteHdrCell${name}`).style('height', item!.getHeight());
      if (content) {
        rm.attr('aria-labelledby', content.getId());
      }
      rm.openEnd().renderControl(content).close('div');
    }
    rm.close('div');
  },
};

export default HeaderCellRenderer;

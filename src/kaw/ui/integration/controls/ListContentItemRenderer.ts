/*
 * Fills the list item's frame with the avatar, a column of lines and the actions strip below them.
 * What is shown is decided by the item's own methods, which also drive its preparation and its
 * line count. The column holds the title with the info, then the description, the attribute rows
 * and the chart.
 */
import ListItemBaseRenderer from '../../../m/ListItemBaseRenderer.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { ListContentItem } from './ListContentItem.ts';

const ListContentItemRenderer = ListItemBaseRenderer.extend(
  'kaw.ui.integration.controls.ListContentItemRenderer',
  {
    renderLIAttributes(rm: RendererInterface, item: ListContentItem): void {
      // The number becomes part of the class name, as in `kawUiIntLCI3Lines`, so style sheets can
      // size the item by its lines.
      rm.class('kawUiIntLCI').class(`kawUiIntLCI${item.getLinesCount()}Lines`);
    },

    renderLIContent(rm: RendererInterface, item: ListContentItem): void {
      rm.openStart('div').class('kawUiIntLCIContent').openEnd();
      rm.renderControl(item._showsIcon() ? item._getAvatar() : null);
      rm.openStart('div').class('kawUiIntLCILines').openEnd();
      renderTexts(rm, item);
      renderAttributes(rm, item);
      rm.renderControl(item.getMicrochart());
      rm.close('div').close('div');
      rm.renderControl(item.getActionsStrip());
    },
  },
);

function renderTexts(rm: RendererInterface, item: ListContentItem): void {
  rm.openStart('div').class('kawUiIntLCILine').openEnd();
  rm.openStart('div', item.getId('title')).class('kawUiIntLCITitle').openEnd();
  rm.text(item.getTitle()).close('div');
  rm.renderControl(item._showsInfo() ? item._getObjectStatus() : null).close('div');

  if (item._showsDescription()) {
    rm.openStart('div', item.getId('description')).class('kawUiIntLCIDescription').openEnd();
    rm.text(item.getDescription()).close('div');
  }
}

function renderAttributes(rm: RendererInterface, item: ListContentItem): void {
  const attributes = item._getVisibleAttributes();
  // Must agree with `countLines` in the item, or the class would promise another number of rows
  // than is drawn.
  const perLine = item.getAttributesLayoutType() === 'OneColumn' ? 1 : 2;

  // Each pass writes one row. With three attributes and two per line the rows start at 0 and 2,
  // and the second holds a single cell.
  for (let first = 0; first < attributes.length; first += perLine) {
    rm.openStart('div').class('kawUiIntLCIAttrRow').openEnd();
    for (const attribute of attributes.slice(first, first + perLine)) {
      rm.openStart('div')
        .class('kawUiIntLCIAttrCell')
        .openEnd()
        .renderControl(attribute)
        .close('div');
    }
    rm.close('div');
  }
}

export default ListContentItemRenderer;

/** A group header is a row of a list, or a row of a table with one cell across the columns. */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { GroupHeaderListItem } from './GroupHeaderListItem.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';
import getText from './shared/getText.ts';
import writeDirection from './shared/writeDirection.ts';
import tableCells from './table/tableCells.ts';

/**
 * The overrides below reach the inherited versions through this name.
 */
const base = ListItemBaseRenderer;

const GroupHeaderListItemRenderer = base.extend('kaw.m.GroupHeaderListItemRenderer', {
  getAriaRole(header: GroupHeaderListItem): string {
    return header.getTable() ? 'row' : 'listitem';
  },

  addLegacyOutlineClass(rm: RendererInterface, header: GroupHeaderListItem): void {
    rm.class(header.getTable() ? 'kawMTableRowCustomFocus' : '');
  },

  renderLIAttributes(rm: RendererInterface, header: GroupHeaderListItem): void {
    rm.class('kawMGHLI').class(header.getUpperCase() ? 'kawMGHLIUpperCase' : '');
    if (header.getTable()) {
      rm.accessibilityState({ roledescription: getText('TABLE_GROUP_ROW') });
    }
  },

  // In a table the root is a tr, so the highlight has to be a cell; in a list the inherited markup
  // will do.
  renderHighlight(rm: RendererInterface, header: GroupHeaderListItem): void {
    if (header.getTable()) {
      tableCells.renderPlain(rm, 'kawMListTblHighlightCell');
    } else {
      base.renderHighlight(rm, header);
    }
  },

  // Left empty so that the inherited mode markup is not written.
  renderMode(): void {},

  // Empty because renderLIContent writes the count itself, right after the title.
  renderCounter(): void {},

  renderLIContentWrapper(rm: RendererInterface, header: GroupHeaderListItem): void {
    const table = header.getTable();
    if (!table) {
      // Passing this renderer as this lets the inherited wrapper find the overrides made here.
      base.renderLIContentWrapper.call(this, rm, header);
      return;
    }
    // Columns that the title cell must not span. With 8 columns, a type column and a dummy column,
    // this is 1 + 1 + 2 = 4, which leaves a colspan of 4.
    const beside =
      Number(table.doItemsNeedTypeColumn()) + Number(table.shouldRenderDummyColumn()) + 2;
    rm.openStart('td', header.getId('cell')).class('kawMGHLICell').attr('role', 'gridcell');
    tableCells.makeFocusable(rm);
    rm.attr('colspan', table.getColCount() - beside).openEnd();
    this.renderLIContent(rm, header);
    tableCells.renderNavigationPadding(rm, table._colHeaderAriaOwns.length - 1);
    rm.close('td');
  },

  renderLIContent(rm: RendererInterface, header: GroupHeaderListItem): void {
    // An empty or null count falls back to the counter. The count is a string, so "0" still shows
    // as (0).
    const count = header.getCount() || header.getCounter();

    rm.openStart('span', header.getId('title')).class('kawMGHLITitle');
    writeDirection(rm, header.getTitleTextDirection());
    rm.openEnd()
      .text(header.getTitle() ?? '')
      .close('span');
    if (count) {
      rm.openStart('span').class('kawMGHLICounter').openEnd().text(` (${count})`).close('span');
    }
  },

  renderContentLatter(rm: RendererInterface, header: GroupHeaderListItem): void {
    // The arrow function keeps this renderer as this for the inherited call.
    tableCells.renderWithDummyCell(rm, header.getTable(), () =>
      base.renderContentLatter.call(this, rm, header),
    );
  },

  renderType(rm: RendererInterface, header: GroupHeaderListItem): void {
    // The same test enters the colspan calculation in renderLIContentWrapper. The two must agree,
    // or the row would have a cell too many or too few.
    if (header.getTable()?.doItemsNeedTypeColumn()) {
      rm.openStart('td', header.getId('TypeCell')).class('kawMListTblNavCol');
      rm.attr('role', 'presentation').openEnd().close('td');
    }
  },

  // As with the highlight, a table needs a cell around the marker; the inherited markup goes
  // inside it.
  renderNavigated(rm: RendererInterface, header: GroupHeaderListItem): void {
    if (header.getTable()) {
      tableCells.renderPlain(rm, 'kawMListTblNavigatedCell', () =>
        base.renderNavigated(rm, header),
      );
    } else {
      base.renderNavigated(rm, header);
    }
  },
});

export default GroupHeaderListItemRenderer;

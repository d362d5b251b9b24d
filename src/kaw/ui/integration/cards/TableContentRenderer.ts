/*
 * Estimates the height of a table card: the rows at one line each, plus one line for the column
 * headers.
 */
import BaseListContentRenderer from './BaseListContentRenderer.ts';
import type { TableSection } from './list/sections.ts';
import type { TableContent } from './TableContent.ts';

const TableContentRenderer = {
  ...BaseListContentRenderer,

  getMinHeight(section: TableSection, content: TableContent): string {
    const count = content._getMinItems();
    const header = this.getLineHeight(content);
    // Five rows at a line height of 2 give 5 * 2 + 2 = 12rem. Without a row template the rows add
    // 0, and only the header line is left.
    return count
      ? `${count * this.getItemMinHeight(section, content) + header}rem`
      : this.DEFAULT_MIN_HEIGHT;
  },

  /** In rem. */
  getItemMinHeight(section: TableSection, content: TableContent): number {
    return section.row ? this.getLineHeight(content) : 0;
  },
};

export default TableContentRenderer;

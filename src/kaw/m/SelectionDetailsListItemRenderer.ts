/*
 * Writes a list item as a column of lines, with a marker, a label and a value with its unit on
 * each line. Both the lines and the toolbar with the actions are read from the element that
 * _getParentElement returns for the item. renderLIContent passes the lines one by one to
 * renderLine and then adds the type sign of the base renderer, while the renderType defined here
 * writes the toolbar.
 */
import sanitizeSVG from '../base/security/sanitizeSVG.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';
import type { SelectionDetailsItemLine } from './SelectionDetailsItemLine.ts';
import type { SelectionDetailsListItem } from './SelectionDetailsListItem.ts';

const SelectionDetailsListItemRenderer = ListItemBaseRenderer.extend(
  'kaw.m.SelectionDetailsListItemRenderer',
  {
    renderLIAttributes(rm: RendererInterface): void {
      rm.class('kawMSDItem');
    },

    renderLIContent(rm: RendererInterface, row: SelectionDetailsListItem): void {
      rm.openStart('div').class('kawMSDItemLines').openEnd();
      for (const line of row._getParentElement().getLines()) {
        this.renderLine(rm, line);
      }
      rm.close('div');
      // Called on the base renderer and not through "this", because the renderType below replaces
      // it here and would write the toolbar in place of the sign.
      ListItemBaseRenderer.renderType(rm, row);
    },

    renderLine(rm: RendererInterface, line: SelectionDetailsItemLine): void {
      // unsafeHtml writes the marker without escaping, so the markup has to pass through
      // sanitizeSVG first. A line without a marker still gets its container, which then stays
      // empty.
      const marker = line.getLineMarker() && sanitizeSVG(line.getLineMarker());
      // A unit of blanks alone becomes empty here and so gets neither the bold class nor the span.
      const unit = line.getUnit().trim();

      rm.openStart('div').class('kawMSDItemLine').openEnd();
      rm.openStart('div').class('kawMSDItemLineMarkerContainer').openEnd();
      if (marker) {
        rm.unsafeHtml(marker);
      }
      rm.close('div');
      rm.openStart('div').class('kawMSDItemLineLabel').openEnd().text(line.getLabel()).close('div');

      rm.openStart('div')
        .class('kawMSDItemLineValue')
        .class(unit && 'kawMSDItemLineBold')
        .openEnd();
      rm.text(line.getDisplayValue() || line._getValueToRender());
      if (unit) {
        // The no-break space keeps value and unit on one line: 5 with the unit " kg " reads "5
        // kg".
        rm.openStart('span')
          .class('kawMSDItemLineUnit')
          .openEnd()
          .text(`\u00a0${unit}`)
          .close('span');
      }
      rm.close('div').close('div');
    },

    /** The actions take this place; the sign of the type stands beside the lines. */
    renderType(rm: RendererInterface, row: SelectionDetailsListItem): void {
      const toolbar = row._getParentElement().getAggregation('_overflowToolbar');
      if (toolbar) {
        rm.openStart('div')
          .class('kawMSDItemActions')
          .openEnd()
          .renderControl(toolbar)
          .close('div');
      }
    },
  },
);

export default SelectionDetailsListItemRenderer;

/*
 * Draws a form's heading and then its sections on nested grids. A single section is drawn
 * directly, while several are placed in the cells of a main grid. Each section puts its labels and
 * fields on a grid of its own. The positions come from formCells, and the layout later finds the
 * grids by their shared attribute to set the size class.
 */
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import gridCells from '../grid/gridCells.ts';
import type { FormSection } from './FormBase.ts';
import formCells from './formCells.ts';
import formHeader from './formHeader.ts';
import type { ResponsiveGridLayout } from './ResponsiveGridLayout.ts';

const FORM_LEVEL = 4;

const ResponsiveGridLayoutRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, layout: ResponsiveGridLayout): void {
    const form = layout._getForm();
    const sections = form?._getSections() ?? [];

    rm.openStart('div', layout).class('kawUiFormResGrid').openEnd();
    formHeader.render(rm, form?.getToolbar() ?? form?.getTitle(), form?.getId() ?? '', FORM_LEVEL);
    if (sections.length === 1) {
      renderSection(rm, layout, sections[0]);
    } else {
      openGrid(rm, layout, 'kawUiFormResGridMain');
      for (const [index, section] of sections.entries()) {
        // This leaves the cell's div open; the section goes inside, and the close after it belongs
        // to this cell.
        gridCells.open(rm, formCells.ofSection(layout, sections, index));
        renderSection(rm, layout, section);
        rm.close('div');
      }
      rm.close('div');
    }
    rm.close('div');
  },
};

export default ResponsiveGridLayoutRenderer;

function renderSection(
  rm: RendererInterface,
  layout: ResponsiveGridLayout,
  section: FormSection,
): void {
  const { id, owner, header, expandButton, rows } = section;
  const labelledby = formHeader.getTitleId(header, id);

  rm.openStart('div', owner ?? id).class('kawUiRGLContainer');
  // The role is given only together with a name, so a section without a header stays a plain div.
  rm.accessibilityState(labelledby ? { role: 'form', labelledby } : {}).openEnd();
  rm.renderControl(expandButton);
  formHeader.render(rm, header, id, FORM_LEVEL + 1);
  openGrid(rm, layout, 'kawUiFormResGridCont');
  // Rows have no element of their own. Their cells follow each other in one flat list, and the
  // line break on the first cell of a row keeps the rows apart.
  for (const [control, cell] of rows.flatMap((row) => formCells.ofRow(layout, row))) {
    gridCells.open(rm, cell).renderControl(control).close('div');
  }
  rm.close('div').close('div');
}

function openGrid(rm: RendererInterface, layout: ResponsiveGridLayout, kind: string): void {
  rm.openStart('div').class('kawUiRespGrid').class(kind);
  // Holds the layout's id, so that a resize reaches the main grid and the section grids but not
  // those of another layout nested inside.
  rm.attr('data-form-grid', layout.getId()).openEnd();
}

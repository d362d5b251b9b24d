/*
 * Derives sections and rows from a flat list of controls and lets a hidden grid layout draw them.
 * The structure is worked out anew at each request and not stored, so it follows the content.
 * Before rendering, the form hands its grid settings to the layout and ties each label to its
 * first field.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Control } from '../../core/Control.ts';
import type { Element } from '../../core/Element.ts';
import { FormBase, type FormSection } from './FormBase.ts';
import type { FormLabel } from './FormElement.ts';
import gridProperties from './gridProperties.ts';
import nameByLabel from './nameByLabel.ts';
import { ResponsiveGridLayout } from './ResponsiveGridLayout.ts';

/** A form from a plain list: a title or toolbar starts a section, a label a row, the rest are fields. */
export class SimpleForm extends FormBase {
  static {
    declareClass(this, 'kaw.ui.layout.form.SimpleForm', {
      metadata: {
        library: 'kaw.ui.layout',
        properties: {
          ...gridProperties,
          layout: { type: 'kaw.ui.layout.SimpleFormLayout', defaultValue: 'ResponsiveGridLayout' },
          /** No size has more columns of sections. */
          maxContainerCols: { type: 'int', defaultValue: 2 },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
          _layout: {
            type: 'kaw.ui.layout.form.ResponsiveGridLayout',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: { apiVersion: 2 },
    });
  }

  constructor(...args: Arguments<SimpleForm>) {
    super(...args);
  }

  override init(): void {
    this.setAggregation('_layout', new ResponsiveGridLayout(this.getId('layout')));
  }

  override onBeforeRendering(): void {
    for (const name of Object.keys(gridProperties)) {
      // Only an upper limit: with a maximum of 1, columnsL 2 becomes 1, while columnsXL -1 stays
      // -1 and so still follows L.
      const most = name.startsWith('columns') ? this.getMaxContainerCols() : Infinity;
      this._getLayout()?.setProperty(name, Math.min(Number(this.getProperty(name)), most), true);
    }
    for (const { label, fields } of this._getSections().flatMap(({ rows }) => rows)) {
      (label as FormLabel | undefined)?.setAlternativeLabelFor?.(fields[0]);
    }
  }

  enhanceAccessibilityState(field: Element, state: { labelledby?: unknown }): void {
    const rows = this._getSections().flatMap((section) => section.rows);
    // The control may be a label or stand in a row without one; then no label is found and the
    // state stays as it is.
    const label = rows.find(({ fields }) => fields.some((each) => each === field))?.label;
    nameByLabel(label, field, state);
  }

  override _getLayout(): ResponsiveGridLayout | null {
    return this.getAggregation('_layout');
  }

  override _getSections(): FormSection[] {
    const sections: FormSection[] = [];
    for (const control of this.getContent()) {
      const isHeader = control.isA(['kaw.m.Title', 'kaw.m.Toolbar']);
      // Content before the first header still needs a section, so one without a header is opened
      // for it.
      if (isHeader || !sections.length) {
        // Counted from 0 by position, so the same order of headers gives the same ids at each
        // call.
        const id = this.getId(`section${sections.length}`);
        sections.push({ id, header: isHeader ? control : null, rows: [] });
      }
      if (!isHeader) {
        addToRows(sections.at(-1)!, control);
      }
    }
    return sections;
  }
}
export default SimpleForm;

function addToRows({ rows }: FormSection, control: Control): void {
  // Label A, field 1, field 2, label B, field 3 gives two rows: A with fields 1 and 2, B with
  // field 3. A label followed by another label keeps an empty row.
  if (control.isA('kaw.ui.core.Label')) {
    rows.push({ label: control, fields: [] });
  } else if (rows.length) {
    rows.at(-1)!.fields.push(control);
  } else {
    // Fields ahead of the first label share one row without a label: the first opens it here, and
    // the next ones join it above.
    rows.push({ fields: [control] });
  }
}

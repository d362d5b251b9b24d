import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import type { Element } from '../../core/Element.ts';
import FormRenderer from './FormRenderer.ts';
import type { ResponsiveGridLayout } from './ResponsiveGridLayout.ts';
import '../library.ts';

/** What a layout gets to see of a form: sections of rows, all visible. */
export interface FormSection {
  id: string;
  /** Has the section's layout data. */
  owner?: Element;
  /** A text, a title or a toolbar. */
  header?: Control | string | null;
  expandButton?: Control | null;
  rows: FormRow[];
}

export interface FormRow {
  label?: Control | null;
  fields: Control[];
}

/** What the form and the simple form share. They differ in how they are told their sections. */
export abstract class FormBase extends Control {
  static {
    declareClass(this, 'kaw.ui.layout.form.FormBase', {
      metadata: {
        library: 'kaw.ui.layout',
        abstract: true,
        properties: {
          /** Whether it holds fields or only texts. It doesn't change them. */
          editable: { type: 'boolean', defaultValue: false },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
        },
        aggregations: {
          title: { type: 'kaw.ui.core.Control', altTypes: ['string'], multiple: false },
          /** Takes the place of the title. */
          toolbar: { type: 'kaw.ui.core.Control', multiple: false },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
      },
      renderer: FormRenderer,
    });
  }

  constructor(...args: Arguments<FormBase>) {
    super(...args);
  }

  declare _suggestedTitleId: string | undefined;

  abstract _getLayout(): ResponsiveGridLayout | null;

  abstract _getSections(): FormSection[];

  /** The title of a dialog labels a form that has none. */
  _suggestTitleId(id: string): this {
    if (id !== this._suggestedTitleId) {
      this._suggestedTitleId = id;
      this.invalidate();
    }
    return this;
  }
}
export default FormBase;

/*
 * Turns the form's containers into the sections that the base class promises to a layout. Labels
 * are connected before each rendering, and the sections are then built afresh from the current
 * state, so nothing here has to be kept in step.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { FormBase, type FormSection } from './FormBase.ts';
import type { ResponsiveGridLayout } from './ResponsiveGridLayout.ts';

/** Containers of labelled fields, which its layout arranges. */
export class Form extends FormBase {
  static {
    declareClass(this, 'kaw.ui.layout.form.Form', {
      metadata: {
        library: 'kaw.ui.layout',
        defaultAggregation: 'formContainers',
        aggregations: {
          formContainers: {
            type: 'kaw.ui.layout.form.FormContainer',
            multiple: true,
            singularName: 'formContainer',
          },
          layout: { type: 'kaw.ui.layout.form.ResponsiveGridLayout', multiple: false },
        },
      },
      renderer: { apiVersion: 2 },
    });
  }

  constructor(...args: Arguments<Form>) {
    super(...args);
  }

  override onBeforeRendering(): void {
    // Includes the elements of invisible and collapsed containers, whose labels are thus connected
    // before they are shown.
    for (const element of this.getFormContainers().flatMap((each) => each.getFormElements())) {
      element._connectLabel();
    }
  }

  /**
   * Null as long as no layout is set.
   */
  override _getLayout(): ResponsiveGridLayout | null {
    return this.getLayout();
  }

  /**
   * Drops invisible containers here, while each container leaves out its own invisible elements,
   * so that a layout need not check visibility.
   */
  override _getSections(): FormSection[] {
    return this.getFormContainers()
      .filter((container) => container.getVisible())
      .map((container) => container._getSection());
  }
}
export default Form;

/*
 * Writes the outer element of a form with its role, accessible name and edit state, and leaves the
 * content to the layout control. Without a layout the element stays empty and a warning is logged.
 */
import Log from '../../../base/Log.ts';
import type { AccessibilityValues } from '../../core/rendering/accessibilityState.ts';
import type { RendererInterface } from '../../core/rendering/RendererInterface.ts';
import type { FormBase } from './FormBase.ts';
import formHeader from './formHeader.ts';

const FormRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, form: FormBase): void {
    const layout = form._getLayout();
    const tooltip = form.getTooltip_AsString();

    rm.openStart('div', form).class('kawUiForm').class('kawUiFormLblColon');
    rm.attr('data-kaw-ui-customfastnavgroup', true).style('width', form.getWidth());
    if (form.getEditable()) {
      rm.class('kawUiFormEdit').class('kawUiFormEdit-CTX');
    }
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    // Sections with a title take the role "form" themselves when they are rendered, so the outer
    // element becomes a region around them.
    const role = layout?.hasLabelledContainers() ? 'region' : 'form';
    rm.accessibilityState(form, { role, readonly: null, ...getLabelling(form) }).openEnd();

    if (layout) {
      rm.renderControl(layout);
    } else {
      Log.warning(`Form "${form.getId()}" - Layout missing!`, 'Renderer', 'Form');
    }
    rm.close('div');
  },
};

export default FormRenderer;

function getLabelling(form: FormBase): AccessibilityValues {
  const toolbar = form.getToolbar();
  if (toolbar) {
    // With a toolbar, labels set by the application win and the toolbar's title is only the
    // fallback. Without one, the title is appended to them.
    const isLabelled = form.getAriaLabelledBy().length > 0;
    return isLabelled ? {} : { labelledby: formHeader.getTitleId(toolbar, form.getId()) };
  }
  const value = formHeader.getTitleId(form.getTitle(), form.getId()) ?? form._suggestedTitleId;
  return value ? { labelledby: { value, append: true } } : {};
}

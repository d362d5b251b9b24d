/*
 * Holds form elements and describes them to the form as a section of rows. The expanded and
 * expandable properties decide together whether the rows are handed out, and a hidden button lets
 * the user switch between the two states. Both setters end by updating that button, so its look
 * follows the state whichever way it changes.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import { Lib } from '../../core/Lib.ts';
import Parameters from '../../core/theming/Parameters.ts';
import type { FormSection } from './FormBase.ts';
import '../library.ts';

/**
 * The icon is a part of theme parameter names, and the text stands in where the theme has no such
 * icon.
 */
const EXPANDED = { icon: 'Col', text: '-', tooltipKey: 'FORM_COLLAPSE' };
const COLLAPSED = { icon: 'Exp', text: '+', tooltipKey: 'FORM_EXPAND' };

/** A section of a form, which the user may be allowed to collapse. */
export class FormContainer extends Element {
  static {
    declareClass(this, 'kaw.ui.layout.form.FormContainer', {
      metadata: {
        library: 'kaw.ui.layout',
        properties: {
          expandable: { type: 'boolean', defaultValue: false },
          expanded: { type: 'boolean', defaultValue: true },
          visible: { type: 'boolean', defaultValue: true },
        },
        defaultAggregation: 'formElements',
        aggregations: {
          formElements: {
            type: 'kaw.ui.layout.form.FormElement',
            multiple: true,
            singularName: 'formElement',
          },
          title: { type: 'kaw.ui.core.Control', altTypes: ['string'], multiple: false },
          /** Takes the place of the title. */
          toolbar: { type: 'kaw.ui.core.Control', multiple: false },
          _expandButton: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
      },
    });
  }

  constructor(...args: Arguments<FormContainer>) {
    super(...args);
  }

  /**
   * The button is created on first need and then kept: turning expandable off only keeps it out of
   * the section, and turning it on again finds it there.
   */
  setExpandable(isExpandable: boolean | null | undefined): this {
    if (isExpandable && !this.getAggregation('_expandButton')) {
      // Loaded here rather than imported, so that forms without expandable containers don't need
      // the button's module.
      const button = new (kaw.ui.requireSync('kaw/m/Button'))(`${this.getId()}--Exp`, {
        type: 'Transparent',
        // Goes through the setter, which also changes the icon and the tooltip.
        press: () => this.setExpanded(!this.getExpanded()),
      });
      this.setAggregation('_expandButton', button);
    }
    return this.setProperty('expandable', isExpandable)._updateExpandButton();
  }

  setExpanded(isExpanded: boolean | null | undefined): this {
    return this.setProperty('expanded', isExpanded)._updateExpandButton();
  }

  /** A toolbar that leaves its design open has no ground of its own in a form. */
  setToolbar(toolbar: Control | null | undefined): this {
    // The former toolbar gets its own look back before the new one is adapted. In this order a
    // toolbar that is set again still ends up as 'Transparent'.
    suggestDesign(this.getToolbar(), 'Auto');
    suggestDesign(toolbar, 'Transparent');
    return this.setAggregation('toolbar', toolbar);
  }

  _getSection(): FormSection {
    // Collapsed counts only while the user has a button to expand it: with expanded and expandable
    // both false, the rows are shown.
    const isOpen = this.getExpanded() || !this.getExpandable();
    // A collapsed section keeps its header and button but has no rows.
    const elements = isOpen ? this.getFormElements().filter((element) => element.getVisible()) : [];
    return {
      id: this.getId(),
      owner: this,
      header: this.getToolbar() ?? this.getTitle(),
      expandButton: this.getExpandable() ? this.getAggregation('_expandButton') : null,
      rows: elements.map((each) => ({ label: each.getLabelControl(), fields: each.getFields() })),
    };
  }

  _updateExpandButton(): this {
    // There is none until the container has first been expandable, and setExpanded may well be
    // called before that.
    const button = this.getAggregation('_expandButton');
    if (button) {
      const look = this.getExpanded() ? EXPANDED : COLLAPSED;
      // While expanded, the names end in 'ColImageURL' and 'ColImageDownURL'; while collapsed, in
      // 'ExpImageURL' and 'ExpImageDownURL'.
      const prefix = `_kaw_ui_layout_Form_FormContainer${look.icon}Image`;
      const icon = Parameters.get(`${prefix}URL`);
      button.setIcon(icon).setActiveIcon(Parameters.get(`${prefix}DownURL`));
      // An icon replaces the sign, so the text is emptied; otherwise '-' or '+' is shown.
      button.setText(icon ? '' : look.text);
      button.setTooltip(Lib.getResourceBundleFor('kaw.ui.layout').getText(look.tooltipKey));
    }
    return this;
  }
}
export default FormContainer;

function suggestDesign(
  toolbar: (Control & { setDesign?(design: string, isForAuto: true): unknown }) | null | undefined,
  design: string,
): void {
  // The title area takes any control as toolbar, so one without setDesign is passed over, as is
  // null. The flag marks this as a suggestion for a design left at automatic.
  toolbar?.setDesign?.(design, true);
}

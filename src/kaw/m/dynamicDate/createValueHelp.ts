/*
 * Builds the controls with which a user enters the parameters of an option. Each requested type is
 * looked up in parameterControls, its control gets labels, and its reader is paired with a switch
 * that shows or hides control and labels together. Parameters keep the order of the types, so that
 * callers such as PeriodFamily.align() can take them by position.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { DynamicDateRange } from '../DynamicDateRange.ts';
import type { DynamicDateValueHelpUIType } from '../DynamicDateValueHelpUIType.ts';
import { Label } from '../Label.ts';
import type { DynamicDateValue } from './dynamicDateKeys.ts';
import parameterControls, { type ParameterControl } from './parameterControls.ts';

export interface ValueHelpRequest {
  range: DynamicDateRange;
  key: string;
  types: DynamicDateValueHelpUIType[];
  /** What the controls begin with. */
  value: DynamicDateValue | null;
  /**
   * Each factory passes it to its controls as their change or select handler.
   */
  onChange(): void;
}

export interface Parameter extends ParameterControl {
  /** With its labels. */
  show(isVisible: boolean): void;
}

/** The controls of an option's page, in their order, and its parameters. A type that is unknown has none. */
function createValueHelp(request: ValueHelpRequest): { page: Control[]; parameters: Parameter[] } {
  const page: Control[] = [];
  const parameters: Parameter[] = [];

  request.types.forEach((type, index) => {
    // The index counts types, including unknown ones, so it still points to the right entry of the
    // value when a type before it was skipped.
    const made = parameterControls.get(type.getType())?.(request, index);
    if (made) {
      const controls = withLabels(made.control, type);
      const show = (isVisible: boolean) => {
        for (const control of controls) {
          control.setVisible(isVisible);
        }
      };
      page.push(...controls);
      parameters.push({ ...made, show });
    }
  });
  return { page, parameters };
}

export default createValueHelp;

/**
 * The text of the type becomes a label above the control and tied to it; the additional text
 * becomes one below.
 */
function withLabels(control: Control, type: DynamicDateValueHelpUIType): Control[] {
  const controls = [control];
  if (type.getText()) {
    controls.unshift(new Label({ width: '100%', labelFor: control }).setText(type.getText()));
  }
  if (type.getAdditionalText()) {
    const label = new Label({ vAlign: 'Bottom' }).setText(type.getAdditionalText());
    controls.push(label.addStyleClass('kawMDDRAdditionalLabel'));
  }
  return controls;
}

/** The settings and events of a step input. */
import ariaAssociations from '../shared/ariaAssociations.ts';

const stepInputMetadata = {
  library: 'kaw.m',
  properties: {
    value: { type: 'float', group: 'Data', defaultValue: 0 },
    /** Without a limit there is none on that side. */
    min: { type: 'float', group: 'Data', defaultValue: null },
    max: { type: 'float', group: 'Data', defaultValue: null },
    step: { type: 'float', group: 'Data', defaultValue: 1 },
    stepMode: { type: 'kaw.m.StepInputStepMode', defaultValue: 'Addition' },
    /** The count of steps that Shift with an arrow key takes. */
    largerStep: { type: 'float', defaultValue: 2 },
    /** The count of decimals that are shown, from 0 to 20. */
    displayValuePrecision: { type: 'int', defaultValue: 0 },
    enabled: { type: 'boolean', defaultValue: true },
    editable: { type: 'boolean', defaultValue: true },
    placeholder: { type: 'string', defaultValue: '' },
    description: { type: 'string', defaultValue: '' },
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
    fieldWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '50%' },
    textAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'End' },
    valueState: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
    /** Takes the place of the built-in messages. */
    valueStateText: { type: 'string', defaultValue: '' },
  },
  aggregations: {
    _input: { type: 'kaw.m.NumericInput', multiple: false, visibility: 'hidden' as const },
  },
  associations: ariaAssociations,
  events: { change: { parameters: { value: { type: 'float' } } } },
};

export default stepInputMetadata;

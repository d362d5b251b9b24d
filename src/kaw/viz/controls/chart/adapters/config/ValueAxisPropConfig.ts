import propFields, { type PropConfig } from './propFields.ts';

/** Of the labels of a value axis. */
const ValueAxisPropConfig = {
  instance: (): PropConfig => propFields.font('valueAxis.label.style'),
};

export default ValueAxisPropConfig;

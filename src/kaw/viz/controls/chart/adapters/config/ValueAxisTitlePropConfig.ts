import propFields, { type PropConfig } from './propFields.ts';

/** Of the title of a value axis. */
const ValueAxisTitlePropConfig = {
  instance: (): PropConfig => propFields.font('valueAxis.title.style'),
};

export default ValueAxisTitlePropConfig;

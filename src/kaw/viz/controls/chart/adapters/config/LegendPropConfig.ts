import propFields, { type PropConfig } from './propFields.ts';

/** Of the texts of a legend. */
const LegendPropConfig = {
  instance: (): PropConfig => ({
    ...propFields.font('legend.label.style'),
    ...propFields.font('legend.title.style', { before: 'title-' }),
  }),
};

export default LegendPropConfig;

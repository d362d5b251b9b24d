/*
 * Gives text and icon fields to the label renderer alone, while each font field has both a chart
 * property and a parameter of that renderer.
 */
import propFields, { type PropConfig } from './propFields.ts';

const { categoryLabel } = propFields.renderers;

/** Of the labels of a category axis. */
const CategoryAxisPropConfig = {
  instance: (): PropConfig => ({
    ...propFields.parameters(categoryLabel, [
      'textVisible',
      'iconSVG',
      'iconColor',
      'iconSize',
      'iconVisible',
    ]),
    ...propFields.font('categoryAxis.label.style', { renderer: categoryLabel }),
  }),
};

export default CategoryAxisPropConfig;

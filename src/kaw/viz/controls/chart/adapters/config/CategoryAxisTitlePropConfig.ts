import propFields, { type PropConfig } from './propFields.ts';

/** Of the title of a category axis. */
const CategoryAxisTitlePropConfig = {
  instance: (): PropConfig => propFields.font('categoryAxis.title.style'),
};

export default CategoryAxisTitlePropConfig;

import type { PropertyTree } from '../../../../framework/core/options.ts';

type Parameters = Readonly<PropertyTree>;

const NAMES = ['fontFamily', 'fontSize', 'fontWeight', 'fontColor', 'fontStyle'];

/** The parameters of fonts, which charts also have as properties for all their data points. */
const fontFields = {
  isFont: (name: string): boolean => NAMES.includes(name),

  isSet: (paras: Parameters): boolean => NAMES.some((name) => paras[name] !== undefined),

  /** Of the fonts, only those that are set can differ. */
  isLeftOut: (name: string, paras: Parameters): boolean =>
    fontFields.isFont(name) && paras[name] === undefined,
};

export default fontFields;

/** The engine's own texts. An error's text begins with its code; "[50060]" stands for invalid data. */
const englishTexts = {
  // in the picture
  IDS_DEFAULTCHARTTITLE: 'Title of Chart',
  IDS_DEFAULTMND: 'All Measures',
  IDS_ISNOVALUE: 'No value',
  IDS_LEGEND_TITLE: 'Legend',
  IDS_DAY: 'Day',
  IDS_TRENDLINE_LINEAR: 'Linear',
  IDS_END_OF_PERIOD: 'End of Period',
  IDS_SEMANTICTOTAL: 'Total',
  IDS_INCREASING: 'Increasing',
  IDS_DECREASING: 'Decreasing',
  IDS_ABOVE_IS_GOOD: 'Above is good',
  IDS_BELOW_IS_BAD: 'Below is bad',

  // the public interface
  IDS_WARN_PARAMETER_NOT_CORRECT: 'The parameters are not correct.',
  IDS_WARN_LOCALE_NOT_CORRECT: 'The locale is not correct.',

  // registries and extensions
  IDS_ERROR_CATEGORY_NAME_NOT_EMPTY: '[50001] - The name of a category must not be empty.',
  IDS_ERROR_EXIST_CATEGORY_NAME: '[50002] - The category "{0}" exists already.',
  IDS_ERROR_CATEGORY_FACTORY_MUST_BE_FUNCTION:
    '[50003] - The factory of a category must be a function.',
  IDS_ERROR_NOT_REGISTER_UNDEFINED_OBJECT: '[50004] - An undefined object cannot be registered.',
  IDS_ERROR_NOT_REGISTER_WITHOUT_VALID_ID:
    '[50006] - An object without a valid id cannot be registered.',
  IDS_ERROR_ALREADY_EXIST_IN_CATEGORY: '[50007] - "{0}" exists already in the category "{1}".',
  IDS_ERROR_CAN_NOT_FIND_CATEGORY: '[50008] - "{0}" cannot be found in the category "{1}".',
  IDS_ERROR_CUSTOMIZATION_ID:
    '[50009] - The customization "{0}" does not support the chart type "{1}".',
  IDS_ERROR_BUNDLE_VERSION_DOES_NOT_MATCH:
    '[50010] - "{0}" was saved with version {1}, but version {2} is installed.',
  IDS_WRONG_EXTENSIONVERSION: '[50011] - The extension does not fit this version of the charts.',

  // data and bindings
  IDS_ERROR_INVALID_BINDING: '[50005] - The data binding is not valid: {0}',
};

export default englishTexts;

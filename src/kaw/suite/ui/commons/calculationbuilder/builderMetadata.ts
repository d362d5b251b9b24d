/** What applications set, fill and hear. */
const flag = { type: 'boolean', group: 'Behavior', defaultValue: false };
const many = (name: string, singularName: string) => ({
  type: `kaw.suite.ui.commons.CalculationBuilder${name}`,
  multiple: true,
  singularName,
});
const inner = (type: string) => ({ type, multiple: false, visibility: 'hidden' as const });

const builderMetadata = {
  library: 'kaw.suite.ui.commons',
  properties: {
    title: { type: 'string', group: 'Appearance', defaultValue: '' },
    /** The text of the expression. */
    expression: { type: 'string', group: 'Data', defaultValue: '' },
    readOnly: flag,
    layoutType: {
      type: 'kaw.suite.ui.commons.CalculationBuilderLayoutMode',
      group: 'Appearance',
      defaultValue: 'Default',
    },
    validationMode: {
      type: 'kaw.suite.ui.commons.CalculationBuilderValidationTrigger',
      group: 'Behavior',
      defaultValue: 'LiveChange',
    },
    allowComparisonOperators: flag,
    allowLogicalOperators: flag,
    /** Texts in double quotes. */
    allowStringLiterals: flag,
    /** Names are suggested while the user types, on desktop devices. */
    allowSuggestions: flag,
    /** A toolbar above the text writes into it. */
    showInputToolbar: flag,
    /** Operators and functions of ours that the expression can't use, separated by ";". */
    disabledDefaultTokens: { type: 'string', group: 'Behavior', defaultValue: '' },
  },
  defaultAggregation: 'items',
  aggregations: {
    items: {
      ...many('Item', 'item'),
      forwarding: { getter: '_getExpression', aggregation: 'items' },
    },
    variables: many('Variable', 'variable'),
    functions: many('Function', 'function'),
    operators: { type: 'kaw.ui.core.Item', multiple: true, singularName: 'operator' },
    /** Of variables. */
    groups: many('Group', 'group'),
    _expression: inner('kaw.suite.ui.commons.CalculationBuilderExpression'),
    _input: inner('kaw.suite.ui.commons.CalculationBuilderInput'),
    _toolbar: inner('kaw.m.Toolbar'),
    _inputToolbar: inner('kaw.m.Toolbar'),
  },
  events: {
    /** The user has changed the expression. */
    change: {},
    /** A check of the syntax is done, and `getErrors` gives what it found. Listeners may add to that. */
    afterValidation: {},
  },
};

export default builderMetadata;

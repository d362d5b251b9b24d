/** The settings and events that an input adds to those of all text fields. */
const hidden = { multiple: false, visibility: 'hidden' } as const;
const inTable = (aggregation: string) => ({
  multiple: true,
  bindable: true,
  forwarding: { getter: '_getSuggestionsTable', aggregation },
});

const inputMetadata = {
  library: 'kaw.m',
  properties: {
    type: { type: 'kaw.m.InputType', defaultValue: 'Text' },
    /** A text after the field, such as a unit. */
    description: { type: 'string', defaultValue: '' },
    /** The share of the width that the field has beside a description. */
    fieldWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '50%' },
    /** The property follows every key. "change" still waits for the commit. */
    valueLiveUpdate: { type: 'boolean', defaultValue: false },
    showClearIcon: { type: 'boolean', defaultValue: false },
    highlightAccKeysRef: { type: 'boolean', defaultValue: false, visibility: 'hidden' as const },
    accesskey: { type: 'string', defaultValue: '', visibility: 'hidden' as const },

    showValueHelp: { type: 'boolean', defaultValue: false },
    valueHelpIconSrc: { type: 'kaw.ui.core.URI', defaultValue: 'kaw-icon://value-help' },
    /** Nothing can be typed: the whole field asks for the value help. */
    valueHelpOnly: { type: 'boolean', defaultValue: false },

    showSuggestion: { type: 'boolean', defaultValue: false },
    /** How many characters it takes to get suggestions. */
    startSuggestion: { type: 'int', defaultValue: 1 },
    filterSuggests: { type: 'boolean', defaultValue: true },
    /** The typed text is completed from the first suggestion that begins with it. */
    autocomplete: { type: 'boolean', defaultValue: true },
    enableSuggestionsHighlighting: { type: 'boolean', defaultValue: true },
    showTableSuggestionValueHelp: { type: 'boolean', defaultValue: true },
    enableTableAutoPopinMode: { type: 'boolean', defaultValue: false },
    separateSuggestions: { type: 'boolean', defaultValue: true },

    selectedKey: { type: 'string', group: 'Data', defaultValue: '' },
    textFormatMode: { type: 'kaw.m.InputTextFormatMode', defaultValue: 'Value' },
    /** Gives the text for a selected item, in place of the mode. */
    textFormatter: { type: 'function', defaultValue: null },
    /** Gives the item that a selected row stands for. */
    suggestionRowValidator: { type: 'function', defaultValue: null },
  },
  defaultAggregation: 'suggestionItems',
  aggregations: {
    suggestionItems: {
      type: 'kaw.ui.core.Item',
      multiple: true,
      singularName: 'suggestionItem',
      bindable: true,
    },
    /** Columns and rows take the place of the items. */
    suggestionColumns: {
      type: 'kaw.m.Column',
      singularName: 'suggestionColumn',
      ...inTable('columns'),
    },
    suggestionRows: {
      type: 'kaw.m.ListItemBase',
      singularName: 'suggestionRow',
      ...inTable('items'),
    },
    _suggestionsPopup: { type: 'kaw.ui.core.Control', ...hidden },
    /** Holds the table until there is a popup. */
    _suggestionsTable: { type: 'kaw.m.Table', ...hidden },
  },
  associations: {
    selectedItem: { type: 'kaw.ui.core.Item', multiple: false },
    selectedRow: { type: 'kaw.m.ListItemBase', multiple: false },
  },
  events: {
    /** Enter, after any "change". */
    submit: { parameters: { value: { type: 'string' } } },
    /** The user has paused in typing: the time to fill or bind the suggestions. */
    suggest: { parameters: { suggestValue: { type: 'string' } } },
    /** Before the "change" that it brings. A listener may set the value itself. */
    suggestionItemSelected: {
      parameters: {
        selectedItem: { type: 'kaw.ui.core.Item' },
        selectedRow: { type: 'kaw.m.ListItemBase' },
      },
    },
    valueHelpRequest: {
      parameters: {
        fromSuggestions: { type: 'boolean' },
        fromKeyboard: { type: 'boolean' },
        /** What the user has typed, without a completion. */
        _userInputValue: { type: 'string' },
      },
    },
  },
};

export default inputMetadata;

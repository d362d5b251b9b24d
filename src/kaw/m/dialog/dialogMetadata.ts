/** The settings and events of a dialog. */
import ariaAssociations from '../shared/ariaAssociations.ts';

const control = { type: 'kaw.ui.core.Control', multiple: false };
const button = { type: 'kaw.m.Button', multiple: false };
const hidden = { multiple: false, visibility: 'hidden' as const };

/** The begin or the end button, if the user has closed the dialog with one. */
const parameters = { origin: { type: 'kaw.m.Button' } };

const dialogMetadata = {
  library: 'kaw.m',
  properties: {
    title: { type: 'string', defaultValue: '' },
    titleAlignment: { type: 'kaw.m.TitleAlignment', defaultValue: 'Auto' },
    icon: { type: 'kaw.ui.core.URI', defaultValue: null },
    showHeader: { type: 'boolean', defaultValue: true },
    type: { type: 'kaw.m.DialogType', defaultValue: 'Standard' },
    state: { type: 'kaw.ui.core.ValueState', defaultValue: 'None' },
    role: { type: 'kaw.m.DialogRoleType', defaultValue: 'dialog', visibility: 'hidden' as const },
    /** Takes all the room, whatever the sizes of the content say. */
    stretch: { type: 'boolean', defaultValue: false },
    stretchOnPhone: { type: 'boolean', defaultValue: false },
    contentWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
    contentHeight: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
    horizontalScrolling: { type: 'boolean', defaultValue: true },
    verticalScrolling: { type: 'boolean', defaultValue: true },
    resizable: { type: 'boolean', defaultValue: false },
    draggable: { type: 'boolean', defaultValue: false },
    /** Gets an `EscapeDecision`, and says with it whether Escape closes the dialog. */
    escapeHandler: { type: 'function', defaultValue: null },
  },
  defaultAggregation: 'content',
  aggregations: {
    content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
    customHeader: control,
    subHeader: control,
    /** Takes the place of all buttons. */
    footer: { type: 'kaw.m.Toolbar', multiple: false },
    /** Take the place of the begin and the end button. */
    buttons: { type: 'kaw.m.Button', multiple: true, singularName: 'button' },
    beginButton: button,
    endButton: button,
    _header: { type: 'kaw.m.Bar', ...hidden },
    _toolbar: { type: 'kaw.m.Toolbar', ...hidden },
    _valueState: { type: 'kaw.ui.core.InvisibleText', ...hidden },
  },
  associations: {
    initialFocus: control,
    ...ariaAssociations,
  },
  events: {
    beforeOpen: { allowPreventDefault: true },
    afterOpen: {},
    beforeClose: { allowPreventDefault: true, parameters },
    afterClose: { parameters },
  },
};

export default dialogMetadata;

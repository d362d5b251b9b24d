/** The settings and events that popovers and responsive popovers have in common. */
import ariaAssociations from '../shared/ariaAssociations.ts';

const control = { type: 'kaw.ui.core.Control', multiple: false };
const ofOpener = { parameters: { openBy: { type: 'object' } } };

const popoverMetadata = {
  properties: {
    placement: { type: 'kaw.m.PlacementType', defaultValue: 'Right' },
    showArrow: { type: 'boolean', defaultValue: true },
    /** Pixels, in the direction of texts and downwards. */
    offsetX: { type: 'int', defaultValue: 0 },
    offsetY: { type: 'int', defaultValue: 0 },
    showHeader: { type: 'boolean', defaultValue: true },
    title: { type: 'string', defaultValue: '' },
    titleAlignment: { type: 'kaw.m.TitleAlignment', defaultValue: 'Auto' },
    contentWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
    contentMinWidth: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
    contentHeight: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
    horizontalScrolling: { type: 'boolean', defaultValue: true },
    verticalScrolling: { type: 'boolean', defaultValue: true },
    resizable: { type: 'boolean', defaultValue: false },
    /** The page is blocked, and nothing outside closes the popover. Counts from the next opening. */
    modal: { type: 'boolean', defaultValue: false },
    ariaModal: { type: 'boolean', defaultValue: true },
  },
  aggregations: {
    content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
    customHeader: control,
    subHeader: control,
    footer: control,
  },
  associations: {
    initialFocus: control,
    ...ariaAssociations,
  },
  events: {
    beforeOpen: ofOpener,
    afterOpen: ofOpener,
    /** Not where the popover closes because the user has turned to something else. */
    beforeClose: ofOpener,
    afterClose: ofOpener,
  },
};

export default popoverMetadata;

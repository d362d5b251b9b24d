/** The settings and events of a card. */
import type { ClassInfo } from '../../../base/classInfo.ts';

const hidden = { multiple: false, visibility: 'hidden' } as const;

const cardMetadata: ClassInfo['metadata'] = {
  library: 'kaw.ui.integration',
  properties: {
    /** The manifest, or its URL. */
    manifest: { type: 'any', defaultValue: null },
    /** Where the resources of the card are; by default beside its manifest. */
    baseUrl: { type: 'kaw.ui.core.URI', defaultValue: null },
    /** Records of new values by their paths in the manifest. */
    manifestChanges: { type: 'object[]', defaultValue: null },
    /** Values for the parameters that the manifest declares. */
    parameters: { type: 'object', defaultValue: null },
    dataMode: { type: 'kaw.ui.integration.CardDataMode', defaultValue: 'Active' },
    previewMode: { type: 'kaw.ui.integration.CardPreviewMode', defaultValue: 'Off' },
    design: { type: 'kaw.ui.integration.CardDesign', defaultValue: 'Solid' },
    overflow: { type: 'kaw.ui.integration.CardOverflow', defaultValue: 'Default' },
    displayVariant: { type: 'kaw.ui.integration.CardDisplayVariant', defaultValue: 'Standard' },
    /** What the host knows the card by. Child cards inherit it. */
    referenceId: { type: 'string', defaultValue: '' },
    showCloseButton: { type: 'boolean', defaultValue: false },
  },
  aggregations: {
    /** Entries of the header menu. */
    actionDefinitions: {
      type: 'kaw.ui.integration.ActionDefinition',
      singularName: 'actionDefinition',
      forwarding: { getter: '_getActionsToolbar', aggregation: 'actionDefinitions' },
    },
    _loadingProvider: { type: 'kaw.ui.integration.util.DelayedLoadingProvider', ...hidden },
    _extension: { type: 'kaw.ui.integration.Extension', ...hidden },
    _header: { type: 'kaw.ui.core.Control', ...hidden },
    _filterBar: { type: 'kaw.ui.core.Control', ...hidden },
    _content: { type: 'kaw.ui.core.Control', ...hidden },
    _footer: { type: 'kaw.ui.core.Control', ...hidden },
  },
  associations: {
    host: { type: 'kaw.ui.integration.Host' },
    /** The card that has opened this one. */
    openerReference: { type: 'kaw.ui.integration.widgets.Card' },
  },
  events: {
    /** The manifest can be read. The extension is not there yet. */
    manifestReady: {},
    /** The parts are there. Their data may not be. */
    manifestApplied: {},
    /** What the card shows has changed. */
    stateChanged: {},
    /** The user has changed what belongs into the manifest: one record for `manifestChanges`. */
    configurationChange: { parameters: { changes: { type: 'object' } } },
    /** Offered each action between extension and host. Preventing it stops the action. */
    action: {
      allowPreventDefault: true,
      parameters: {
        type: { type: 'kaw.ui.integration.CardActionType' },
        card: { type: 'kaw.ui.integration.widgets.Card' },
        actionSource: { type: 'kaw.ui.core.Element' },
        parameters: { type: 'object' },
        manifestParameters: { type: 'object' },
        formData: { type: 'object' },
      },
    },
  },
};

export default cardMetadata;

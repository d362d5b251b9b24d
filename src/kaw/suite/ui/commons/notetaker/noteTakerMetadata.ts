/** The settings and events of a note taker. */
const text = { type: 'string' };
const uid = { type: 'any' };
const hidden = { multiple: false, visibility: 'hidden' } as const;

const note = {
  title: text,
  body: text,
  timestamp: { type: 'object' },
  uid,
  thumbUp: { type: 'boolean' },
  thumbDown: { type: 'boolean' },
};

const noteTakerMetadata = {
  deprecated: true,
  library: 'kaw.suite.ui.commons',
  properties: {
    /** Without it there are no attachments. */
    attachmentUploadUrl: { type: 'kaw.ui.core.URI', defaultValue: '' },
    /** Of the form field that has the file. */
    attachmentName: { type: 'string', defaultValue: '' },
    /** New notes with more characters than this offer to be read in a window of their own. */
    cardViewAllTrigger: { type: 'int', defaultValue: 300 },
    /** With `thumbUp`, `thumbDown`, `tags` and `search`, a list of words. */
    filterCriteria: { type: 'object', defaultValue: null },
    /** All cards, also those that the filter hides; empty until it is first used. */
    notFilteredCards: { type: 'object[]', defaultValue: [] },
  },
  defaultAggregation: 'cards',
  aggregations: {
    cards: {
      type: 'kaw.suite.ui.commons.NoteTakerCard',
      multiple: true,
      singularName: 'card',
      forwarding: { getter: '_getCarousel', aggregation: 'content', forwardBinding: true },
    },
    carousel: { type: 'kaw.ui.commons.Carousel', ...hidden },
    _feeder: { type: 'kaw.suite.ui.commons.NoteTakerFeeder', ...hidden },
    _controls: { type: 'kaw.ui.core.Control', multiple: true, visibility: 'hidden' as const },
  },
  events: {
    /** The card is there unless the cards are bound. Then the application adds a record. */
    addCard: {
      parameters: {
        ...note,
        viewAllTrigger: { type: 'int' },
        tags: { type: 'string[]' },
        attachmentFilename: text,
        attachmentUrl: text,
        card: { type: 'kaw.suite.ui.commons.NoteTakerCard' },
      },
    },
    editCard: { parameters: { ...note, tags: { type: 'string[]' } } },
    deleteCard: { parameters: note },
    attachmentSelect: { parameters: { filename: text } },
    /** The time to say where the file lies now. */
    attachmentUploadComplete: { parameters: { response: text, uid } },
    attachmentDelete: { parameters: { filename: text, uid } },
    attachmentClick: {
      parameters: { filename: text, uid, isCardAttachment: { type: 'boolean' } },
    },
  },
};

export default noteTakerMetadata;

/**
 * Whether anybody looks at the document. Where the app draws the cards nobody does, so no picture is
 * loaded: its address comes from data, and would be asked in the name of the card.
 */
const pictures = { areSeen: true };

export default pictures;

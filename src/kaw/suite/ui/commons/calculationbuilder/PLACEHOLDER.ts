/** Stands in a text for a parameter that is still to be given, and is as long as what the user sees there. */
const PLACEHOLDER = '\u2518\u2518';

export default PLACEHOLDER;

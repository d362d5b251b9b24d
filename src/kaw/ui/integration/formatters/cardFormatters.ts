import DateTimeFormatter from './DateTimeFormatter.ts';
import InitialsFormatter from './InitialsFormatter.ts';
import NumberFormatter from './NumberFormatter.ts';
import TextFormatter from './TextFormatter.ts';

/** What the bindings of a card find under `format`. */
const cardFormatters = Object.freeze({
  ...DateTimeFormatter,
  ...NumberFormatter,
  ...TextFormatter,
  ...InitialsFormatter,
});

export default cardFormatters;

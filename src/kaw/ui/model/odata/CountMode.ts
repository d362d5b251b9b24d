import enumOf from '../../../base/util/enumOf.ts';

/** How a list binding over an OData service learns how many rows there are. */
const CountMode = enumOf(
  /** With a request of its own. */
  'Request',
  /** Along with the rows. */
  'Inline',
  /** With a request of its own first, and again along with the rows. */
  'Both',
  'None',
);

type CountMode = keyof typeof CountMode;

export default CountMode;

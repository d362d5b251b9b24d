/**
 * The wrapped elements of the document: the one place that knows which library provides them.
 */
import jQuery from 'jquery';

interface Support {
  reliableTrDimensions(): boolean;
  reliableColDimensions(): boolean;
}

/**
 * Before its first measuring, the library would put a table far beside the page to see how a browser measures
 * rows. From right to left that widens the page, and a phone scrolls it to its top. The answer "no" is safe.
 */
const support: Support = {
  reliableTrDimensions: () => false,
  reliableColDimensions: () => false,
};
Object.assign((jQuery as unknown as { support: Support }).support, support);

export default jQuery;

/**
 * The wrapped elements of the document: the one place that knows which library provides them.
 */
import jQuery from 'jquery';

export default jQuery;

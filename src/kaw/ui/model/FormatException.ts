/** Raised when a model value can't be shown; the message is meant for the user. */
export class FormatException extends Error {
  override name = 'FormatException';
}
export default FormatException;

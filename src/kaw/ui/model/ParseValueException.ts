/** Raised when an input can't be read; the message is meant for the user. */
export class ParseValueException extends Error {
  override name = 'ParseValueException';
}
export default ParseValueException;

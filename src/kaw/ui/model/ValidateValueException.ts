/** Raised when a value breaks a constraint of its type; the message is meant for the user. */
export class ValidateValueException extends Error {
  override name = 'ValidateValueException';
}
export default ValidateValueException;

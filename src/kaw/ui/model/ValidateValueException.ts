/** Raised when a value breaks constraints of its type; the message is meant for the user. */
export class ValidateValueException extends Error {
  override name = 'ValidateValueException';
  /** Names of the constraints, as far as the type has names for what it demands. */
  readonly violatedConstraints: string[];

  constructor(message?: string, violatedConstraints: string[] = []) {
    super(message);
    this.violatedConstraints = violatedConstraints;
  }
}
export default ValidateValueException;

/** Reads the object literals of one binding text, and tells whether they have a binding's shape. */
import isPlainObject from '../../base/util/isPlainObject.ts';
import { LiteralReader } from '../../base/util/LiteralReader.ts';

type Literal = Record<string, unknown>;

const isText = (value: unknown) => typeof value === 'string';

/** What the members of a binding look like where they are given. */
const SHAPES: Record<string, (value: unknown) => boolean> = {
  path: isText,
  model: isText,
  mode: isText,
  type: isText,
  targetType: isText,
  formatter: isText,
  factory: isText,
  groupHeaderFactory: isText,
  parameters: isPlainObject,
  events: (events) => isPlainObject(events) && Object.values(events).every(isText),
  parts: (parts) => Array.isArray(parts) && parts.every((part) => isText(part) || isBinding(part)),
};

export class BindingLiteralReader extends LiteralReader {
  /** By their starts. A literal that is no binding may hold some, so those inside are met again. */
  private readonly _known = new Map<number, { literal: Literal; end: number }>();

  /**
   * The binding that opens at the position; nothing for a literal that says nothing of a value, such
   * as a piece of JSON. Fails for a binding with a member of the wrong kind.
   */
  readBinding(position: number): Literal | undefined {
    this.position = position;
    const literal = this.readObject();
    if (!isBinding(literal)) {
      return undefined;
    }
    this._check(literal);
    return literal;
  }

  protected override readObject(): Literal {
    const start = this.position;
    const known = this._known.get(start) ?? { literal: super.readObject(), end: this.position };
    this._known.set(start, known);
    this.position = known.end;
    return known.literal;
  }

  private _check(binding: Literal): void {
    for (const [name, fits] of Object.entries(SHAPES)) {
      if (binding[name] === null && name !== 'path' && name !== 'parts') {
        delete binding[name];
      } else if (binding[name] !== undefined && !fits(binding[name])) {
        this.fail(`The member "${name}" is of the wrong kind`);
      }
    }
    for (const part of Array.isArray(binding.parts) ? binding.parts.filter(isBinding) : []) {
      this._check(part);
    }
  }
}
export default BindingLiteralReader;

function isBinding(value: unknown): value is Literal {
  return isPlainObject(value) && ('path' in value || 'parts' in value || 'value' in value);
}

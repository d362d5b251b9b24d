/** Readers of the options that the commands share. Each throws what is wrong with a value. */

export function oneOf<const Value extends string>(
  option: string,
  value: string,
  allowed: Value[],
): Value {
  if (!allowed.includes(value as Value)) {
    throw new Error(`${option} is "${allowed.join('" or "')}", not "${value}"`);
  }
  return value as Value;
}

export function toSize(value: string): [width: number, height: number] {
  const [, width, height] = /^(\d+)x(\d+)$/.exec(value) ?? [];
  if (!width) {
    throw new Error(`--size is a width and a height, as "600x400", not "${value}"`);
  }
  return [Number(width), Number(height)];
}

/**
 * How much values are once they are written out: characters, and members of records and lists. A value can
 * hold the same list many times over, so each is counted once, and not looked through again.
 */
export class ValueSizes {
  private readonly known = new WeakMap<object, number>();

  of(value: unknown): number {
    if (typeof value === 'string') {
      return value.length + 1;
    }
    if (typeof value !== 'object' || value === null) {
      return 1;
    }
    const known = this.known.get(value);
    if (known !== undefined) {
      return known;
    }
    let size = 1;
    for (const member of Object.values(value)) {
      size += this.of(member);
    }
    this.known.set(value, size);
    return size;
  }
}

export default ValueSizes;

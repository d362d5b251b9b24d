/**
 * A version of the form major.minor.patch-suffix. Parts that are missing count as 0, and a version
 * with a suffix comes before the same version without one.
 */
export class Version {
  _numbers: readonly [major: number, minor: number, patch: number];
  _suffix: string;
  _text: string;

  constructor(
    version: string | number | Version | readonly (string | number)[],
    minor?: number,
    patch?: number,
    suffix?: string,
  ) {
    const text = Array.isArray(version) ? version.join('.') : String(version);
    const [, first, second, third, rest] = text.match(/^(\d+)(?:\.(\d+))?(?:\.(\d+))?(.*)$/) ?? [];

    this._numbers = [Number(first ?? 0), Number(minor ?? second ?? 0), Number(patch ?? third ?? 0)];
    this._suffix = suffix ?? rest ?? '';
    this._text = minor === undefined ? text : this._numbers.join('.') + this._suffix;
  }

  getMajor(): number {
    return this._numbers[0];
  }

  getMinor(): number {
    return this._numbers[1];
  }

  getPatch(): number {
    return this._numbers[2];
  }

  getSuffix(): string {
    return this._suffix;
  }

  /** Negative, 0 or positive when this version is less than, equal to or greater than the other. */
  compareTo(...other: ConstructorParameters<typeof Version>): number {
    const [first] = other;
    const { _numbers, _suffix } = first instanceof Version ? first : new Version(...other);

    for (const [index, number] of this._numbers.entries()) {
      if (number !== _numbers[index]) {
        return number - _numbers[index];
      }
    }
    if (this._suffix === _suffix) {
      return 0;
    }
    if (!this._suffix || !_suffix) {
      return this._suffix ? -1 : 1;
    }
    return this._suffix < _suffix ? -1 : 1;
  }

  /** Whether this version is at least the first and below the second. */
  inRange(from: string | Version, to: string | Version): boolean {
    return this.compareTo(from) >= 0 && this.compareTo(to) < 0;
  }

  toString(): string {
    return this._text;
  }
}

export default Version;

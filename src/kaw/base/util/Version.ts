/**
 * A version of the form major.minor.patch-suffix. Parts that are missing count as 0, and a version
 * with a suffix comes before the same version without one.
 */
export class Version {
  _text: string;
  _numbers: readonly [major: number, minor: number, patch: number];
  _suffix: string;

  /** Files write short versions as numbers, too. */
  constructor(version: string | number) {
    const text = String(version);
    const [, major = 0, minor = 0, patch = 0, suffix = ''] =
      text.match(/^(\d+)(?:\.(\d+))?(?:\.(\d+))?(.*)$/) ?? [];

    this._text = text;
    this._numbers = [Number(major), Number(minor), Number(patch)];
    this._suffix = suffix;
  }

  getMajor(): number {
    return this._numbers[0];
  }

  getMinor(): number {
    return this._numbers[1];
  }

  /** Negative, 0 or positive when this version is less than, equal to or greater than the other. */
  compareTo(other: string | Version): number {
    const { _numbers, _suffix } = other instanceof Version ? other : new Version(other);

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

  toString(): string {
    return this._text;
  }
}

export default Version;

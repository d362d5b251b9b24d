import TypeUtils from './TypeUtils.ts';

const VersionComparator = {
  /**
   * Positive when the first is newer, by the first three parts. A missing part is 0, and one that is no
   * number, such as "*", makes its side the newer.
   */
  compare(a: string | null | undefined, b: string | null | undefined): number {
    const [first, second] = [a, b].map((version) => (version ? String(version).split('.') : []));

    for (let index = 0; index < 3; index++) {
      const order = compareParts(first[index] ?? '0', second[index] ?? '0');
      if (order !== 0) {
        return order;
      }
    }
    return 0;
  },
};

function compareParts(a: string, b: string): number {
  if (a === b) {
    return 0;
  }
  if (!TypeUtils.isNumeric(a)) {
    return 1;
  }
  return TypeUtils.isNumeric(b) ? Number.parseInt(a, 10) - Number.parseInt(b, 10) : -1;
}

export default VersionComparator;

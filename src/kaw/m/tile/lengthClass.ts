/** For the value of a tile that has no room for so many characters, unless they are smaller. */
export default function lengthClass(value: string): string {
  if (value.length > 9) {
    return 'kawMNCLongest';
  }
  return value.length > 7 ? 'kawMNCLong' : '';
}

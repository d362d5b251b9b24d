/** The number in hexadecimal digits, with zeros in front up to the given length. */
function toHex(value: number, length = 0): string {
  return value.toString(16).padStart(length, '0');
}

export default toHex;

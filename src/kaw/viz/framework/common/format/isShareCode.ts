/**
 * Whether a format code, or the name of a formatter, writes shares. One for amounts would write 0.82 for
 * 82%, which reads as the amount.
 */
function isShareCode(code: unknown): boolean {
  return /%|percent/i.test(String(code));
}

export default isShareCode;

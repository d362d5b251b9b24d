/**
 * The text as part of a regular expression in which each character stands for itself, inside of a
 * character class too.
 */
function escapeRegExp(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&').replaceAll('-', '\\x2d');
}

export default escapeRegExp;

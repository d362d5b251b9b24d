/** The text as part of a regular expression in which each character stands for itself. */
function escapeRegExp(text: string): string {
  return text.replace(/[-[\]{}()*+?.,\\^$|#/\s]/g, '\\$&');
}

export default escapeRegExp;

import getCompatibilityVersion from '../core/getCompatibilityVersion.ts';

/** Whether binding strings in settings may hold more than a single path. */
function isBindingSyntaxComplex(): boolean {
  return getCompatibilityVersion('kawCoreBindingSyntax').compareTo('1.24') > 0;
}

export default isBindingSyntaxComplex;

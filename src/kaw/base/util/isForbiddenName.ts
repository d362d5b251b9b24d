/**
 * Whether a member of this name could reach the prototypes that all objects share. Whatever writes
 * members under names from outside skips these.
 */
function isForbiddenName(name: string): boolean {
  return name === '__proto__' || name === 'constructor' || name === 'prototype';
}

export default isForbiddenName;

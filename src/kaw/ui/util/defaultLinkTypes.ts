/**
 * The link types ("rel") of a link. A link that opens another window and names no types gets those
 * that keep the page out of the new window's reach.
 */
function defaultLinkTypes<T extends string | null | undefined>(
  linkTypes: T,
  target?: string | null,
): T | string {
  const types = typeof linkTypes === 'string' ? linkTypes.trim() : linkTypes;
  return !types && target && target !== '_self' ? 'noopener noreferrer' : types;
}

export default defaultLinkTypes;

/** The names by which callers choose the group that a request belongs to. */

const APPLICATION_GROUP = /^\w+$/;
const GROUP = /^(\w+|\$auto(\.\w+)?|\$direct)$/;

const groupIds = {
  /**
   * Throws for what is no group id; an absent one passes. The last argument is how the message begins,
   * or true where "$single" is allowed as well.
   */
  checkGroupId(
    groupId: unknown,
    onlyApplicationGroups?: boolean,
    messageOrSingle?: string | boolean,
  ): void {
    const isAllowed =
      groupId === undefined ||
      (groupId === '$single' && messageOrSingle === true) ||
      (typeof groupId === 'string' &&
        (onlyApplicationGroups ? APPLICATION_GROUP : GROUP).test(groupId));

    if (!isAllowed) {
      const message = typeof messageOrSingle === 'string' ? messageOrSingle : 'Invalid group ID: ';
      throw new Error(message + groupId);
    }
  },
};
export default groupIds;

/** What the client notes in the entities that it holds. Requests leave these annotations out. */
const clientAnnotations = {
  /** Of all annotations that begin with a name of the client's. */
  PREFIX: '@$zt5.',

  /** True until a created entity is saved; false while it stands among the created ones after that. */
  IS_TRANSIENT: '@$zt5.context.isTransient',
  /** True for a created row that nobody has changed, 1 if it was but may not become active, else false. */
  IS_INACTIVE: '@$zt5.context.isInactive',
  /** On its way out; it comes back if the server refuses. */
  IS_DELETED: '@$zt5.context.isDeleted',
  /** On the entity of a cache that holds just this one, once the server has deleted it. */
  GONE: '$zt5.deleted',
  IS_SELECTED: '@$zt5.context.isSelected',
  /** Behind the name of a property whose new value is on its way to the server. */
  UPDATING: '@$zt5.updating',
  /** Behind the name of a property that was asked for, and for which the server sent nothing. */
  NO_DATA: '@$zt5.noData',
  /** Of a group or a node; absent for a leaf. */
  IS_EXPANDED: '@$zt5.node.isExpanded',
  IS_TOTAL: '@$zt5.node.isTotal',
  /** From 1 on; 0 for the total of all rows, and while it is open. */
  LEVEL: '@$zt5.node.level',
  /** In the data of a new node: the context of the node above it. */
  PARENT_NODE: '@$zt5.node.parent',
  /** What only caches and bindings may know, in a record of its own. */
  PRIVATE: '@$zt5._',
} as const;
export default clientAnnotations;

/** Begins the id of a node whose element was destroyed, while the node waits for the next rendering. */
const DESTROYED_PREFIX = 'kaw-ui-destroyed-';
export default DESTROYED_PREFIX;

/** The height of a group's header, and of a collapsed group, in pixels. */
const HEADER_SIZE = 32;

export default HEADER_SIZE;

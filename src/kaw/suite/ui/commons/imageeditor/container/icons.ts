/** The icons of the tools. */
const icons = {
  TRANSFORM: 'kaw-icon://transform',
  CROP: 'kaw-icon://crop',
  FILTER: 'kaw-icon://palette',
  FLIPHORIZONTAL: 'kaw-icon://flip-horizontal',
  FLIPVERTICAL: 'kaw-icon://flip-vertical',
  RESET: 'kaw-icon://picture',
  UNDO: 'kaw-icon://undo',
  DROPDOWN: 'kaw-icon://slim-arrow-down',
  ZOOMIN: 'kaw-icon://zoom-in',
  ZOOMOUT: 'kaw-icon://zoom-out',
  ZOOMTOFIT: 'kaw-icon://resize',
  RELATIVE: 'kaw-icon://percent',
};
/**
 * The toolbars derive some keys from tool names, such as 'Crop' to CROP, so renaming a key here
 * can leave a button without its icon.
 */
export default icons;

/**
 * Named anchors for the position of a popup. "begin" is the side on which a text begins: left, or
 * right where texts run from right to left.
 */
const Dock = {
  BeginTop: 'begin top',
  BeginCenter: 'begin center',
  BeginBottom: 'begin bottom',
  CenterTop: 'center top',
  CenterCenter: 'center center',
  CenterBottom: 'center bottom',
  EndTop: 'end top',
  EndCenter: 'end center',
  EndBottom: 'end bottom',
  LeftTop: 'left top',
  LeftCenter: 'left center',
  LeftBottom: 'left bottom',
  RightTop: 'right top',
  RightCenter: 'right center',
  RightBottom: 'right bottom',
} as const;

export default Dock;

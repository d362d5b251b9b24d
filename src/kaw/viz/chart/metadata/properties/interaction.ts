/** Colours are given outright, or as a change of the point's own; null keeps that. */
const outline = { visible: true, color: 'darken(20%)', width: '1px' };

/** The defaults of how a chart answers its user. */
const interaction = {
  noninteractiveMode: false,
  behaviorType: null,
  decorations: null,
  /** For charts whose points lead somewhere: a press on a selected one is told as its selection again. */
  answersEachPress: false,
  enableDeselectAll: true,
  enableInternalEvents: false,
  extraEventInfo: false,
  /** Of the outline around the element that has the keyboard's focus. */
  keyboard: { color: '#000000', width: 1 },
  selectByTimeAxisGroup: false,
  syncValueAxis: false,
  zoom: { enablement: 'disabled' },

  // the input that reaches the behaviour
  enableBlur: true,
  enableClick: true,
  enableDown: true,
  enableDrag: true,
  /** Unless it is set, a mouse hovers and a finger does not. */
  enableHover: null,
  enableKeyboard: false,
  enableLasso: true,
  enablePinch: true,
  enableUp: true,
  enableWheelmove: true,

  selectability: {
    mode: 'EXCLUSIVE',
    behavior: 'DATAPOINT',
    axisLabelSelection: true,
    legendSelection: true,
    plotLassoSelection: true,
    plotLassoMode: 'normal',
    plotStdSelection: true,
  },

  hover: { color: 'darken(20%)', opacity: 1, stroke: outline },
  selected: { color: null, opacity: 1, stroke: outline },
  deselected: { color: null, opacity: 0.4, stroke: { ...outline, visible: false } },
};

export default interaction;

/** The logical events to which a custom interaction can listen. */
const CustomInteractionEvents = Object.freeze({
  CLICK: 'click',
  CONTEXT_MENU: 'contextmenu',
  HOVER: 'hover',
  MOUSE_DOWN: 'down',
  MOUSE_UP: 'up',
  WHEEL_MOVE: 'wheelmove',
  UP_ARROW: 'uparrow',
  DOWN_ARROW: 'downarrow',
  LEFT_ARROW: 'leftarrow',
  RIGHT_ARROW: 'rightarrow',
  ENTER: 'enter',
  TAB: 'tab',
  SPACE: 'space',
  RENDER_COMPLETE: 'afterChartRendered',
  PLOT_SCROLL: 'plotScroll',
  LASSO_END: 'lassoend',
});

export default CustomInteractionEvents;

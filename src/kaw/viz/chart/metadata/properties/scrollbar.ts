/** The defaults of a scroll bar, for plots and for legends. */
const scrollbar = {
  border: { width: 0, color: '#ffffff' },
  spacing: 0,
  track: { fill: '#f2f2f2' },
  thumb: { fill: '#a6a6a6', hoverFill: '#8c8c8c' },
  forceToShowInMobile: false,
};

export default scrollbar;

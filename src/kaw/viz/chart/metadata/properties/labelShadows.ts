/** Behind an axis label that is hovered or pressed. They let the ground through, be it light or dark. */
const labelShadows = {
  hoverShadow: { color: 'rgba(128,128,128,0.25)' },
  mouseDownShadow: { color: 'rgba(128,128,128,0.5)' },
};

export default labelShadows;

/** The defaults of a background: none is seen until it is given a colour or a border. */
const background = {
  visible: true,
  color: 'transparent',
  drawingEffect: 'normal',
  border: {
    left: { visible: false },
    right: { visible: false },
    top: { visible: false },
    bottom: { visible: false },
    stroke: '#d8d8d8',
    strokeWidth: 1,
  },
};

export default background;

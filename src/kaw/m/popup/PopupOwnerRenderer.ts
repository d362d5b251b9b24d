/** Of controls that show themselves in a popup: in the content of a view they take no place. */
const PopupOwnerRenderer = {
  apiVersion: 2,

  render(): void {},
};

export default PopupOwnerRenderer;

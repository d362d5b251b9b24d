/** For the metadata of controls that others may label and describe. */
const controls = { type: 'kaw.ui.core.Control', multiple: true };

const ariaAssociations = {
  ariaLabelledBy: { ...controls, singularName: 'ariaLabelledBy' },
  ariaDescribedBy: { ...controls, singularName: 'ariaDescribedBy' },
};

export default ariaAssociations;

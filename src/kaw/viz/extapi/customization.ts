import CustomInteractionEvents from '../framework/customization/constants/CustomInteractionEvents.ts';
import CustomInteractionTargets from '../framework/customization/constants/CustomInteractionTargets.ts';
import CustomRendererTypes from '../framework/customization/constants/CustomRendererTypes.ts';

/** `kaw.viz.extapi.customization`: the names by which a customization says what it draws and hears. */
const customization = {
  constants: { CustomRendererTypes, CustomInteractionTargets, CustomInteractionEvents },
};

export default customization;

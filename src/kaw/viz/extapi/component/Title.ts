import Constants from '../../framework/extension/Constants.ts';

/** `kaw.viz.extapi.component.Title`: the name by which an extension chart asks for the title. */
export default { NAME: Constants.ModuleName.title };

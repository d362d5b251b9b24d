import Constants from '../../framework/extension/Constants.ts';

/** `kaw.viz.extapi.component.ColorLegend`: the name by which an extension chart asks for the legend. */
export default { NAME: Constants.ModuleName.legend };

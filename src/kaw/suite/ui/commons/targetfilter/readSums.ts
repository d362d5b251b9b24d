import type { Model } from '../../../../ui/model/Model.ts';

/**
 * The binding parameters for the measure by column, or for all rows. A V2 service adds up what is selected together; one
 * of V4 has to be asked for that.
 */
function readSums(model: Model | undefined, measure: string, column?: string): object {
  return model?.isA('kaw.ui.model.odata.v4.ODataModel')
    ? {
        $$aggregation: {
          aggregate: { [measure]: {} },
          group: column === undefined ? {} : { [column]: {} },
        },
      }
    : { select: [column, measure].filter((path) => path !== undefined).join(',') };
}

export default readSums;

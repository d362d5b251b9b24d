/**
 * Ties short module names to the engine's component names and those to the ids used for them. The
 * legend and its group share one component.
 */
const LEGEND = 'kaw.viz.component.ColorLegend';
const TITLE = 'kaw.viz.component.Title';

/** The names that extension charts share with the engine. */
const Constants = {
  ModuleName: { legend: LEGEND, title: TITLE, legendGroup: LEGEND },
  ModuleMapping: {
    [LEGEND]: { id: 'legendGroup', extendId: 'extendLegend' },
    [TITLE]: { id: 'title', extendId: 'extendTitle' },
  },
  SDK_NAME: 'kaw.viz.common.core',
  BUNDLEID: '*kaw.viz.impls.ext',
  MINVERSION: 5,
  CSVDATAMODEL: 'csv',
  RAWDATAMODEL: 'raw',
} as const;

export default Constants;

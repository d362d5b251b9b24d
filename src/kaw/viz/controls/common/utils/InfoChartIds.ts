import InfoCharts from '../../../api/metadata/Viz.ts';

const WITH_TWIN = ['line', 'column', 'bar', 'donut', 'horizontal_line'];

/** Some charts can be drawn by either engine; their ids begin with "viz/" or with "info/". */
const InfoChartIds = {
  /** The id under which the info engine draws the chart, if it does. */
  getInfoType(type: unknown): string | null {
    const [, name] = /^viz\/(.+)$/.exec(String(type)) ?? [];
    const candidate = `info/${name}`;
    return WITH_TWIN.includes(name) && InfoCharts.get(candidate) ? candidate : null;
  },

  isInfoChart: (type: unknown): type is string => /^info\/\w+$/.test(String(type)),

  getVizType: (type: unknown): string | null =>
    InfoChartIds.isInfoChart(type) ? type.replace('info/', 'viz/') : null,
};

export default InfoChartIds;

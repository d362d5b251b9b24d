/*
 * Builds two template packages from shared pieces and registers them with `TemplateManager`. The
 * pieces switch off titles, legends, background borders, axis labels and interaction, and the geo
 * chart types are given one and the same `geo` object. The building happens when the module loads,
 * the registering when the exported function is called.
 */
import TemplateManager, {
  type TemplatePackage,
} from '../framework/common/template/TemplateManager.ts';

const COLOR = '#333333';
const GEO_TYPES = ['geobubble', 'geopie', 'choropleth', 'multi_geobubble', 'multi_choropleth'];

/**
 * An entry for `Object.fromEntries`: `border('left')` gives `['left', { visible: false }]`, which
 * becomes `left: { visible: false }`.
 */
const border = (side: string) => [side, { visible: false }];
const bare = {
  title: { visible: false },
  legend: { visible: false },
  background: { border: Object.fromEntries(['left', 'right', 'top', 'bottom'].map(border)) },
};
const still = {
  selectability: { mode: 'none' },
  enableMouseOver: false,
  enableMouseOut: false,
  enableMouseMove: false,
};
const axis = { color: COLOR, gridline: { color: COLOR }, label: { visible: false } };
const geo = {
  ...bare,
  plotArea: { animation: { dataLoading: false, dataUpdating: false } },
  sizeLegend: { visible: false },
  interaction: still,
  rowAxis: axis,
  columnAxis: axis,
  geoController: { disableInteraction: true },
};

/** The template of charts that show placeholders. */
const ghostTemplate: TemplatePackage = {
  id: 'incomplete_ghost',
  properties: {
    ...Object.fromEntries(GEO_TYPES.map((type) => [`viz/${type}`, geo])),
    'viz/ext/pa/funnel': { ...bare, interaction: { ...still, enableHover: false } },
    'viz/ext/pa/pc': bare,
  },
  css: [
    '.v-m-main .v-background-body{fill:;}',
    'svg{font-family:Tahoma,Arial,Helvetica,sans-serif;font-size:12px;}',
    `.axis line{fill: none;stroke: ${COLOR};shape-rendering: crispEdges;}`,
    `.axis path{fill: none;stroke: ${COLOR};shape-rendering: crispEdges;}`,
    `.axistext{fill: ${COLOR}; cursor : move;}`,
  ].join('\t'),
};

/** For pages that have no template, so that charts can be rid of that for placeholders. */
const emptyTemplate: TemplatePackage = { id: 'empty' };

/** Makes them known to both engines. */
function registerTemplates(): void {
  for (const template of [ghostTemplate, emptyTemplate]) {
    // A template already loaded under the id is kept, so calling this again registers nothing
    // twice.
    if (!TemplateManager.isLoaded(template.id)) {
      TemplateManager.register(template);
    }
  }
}

export default registerTemplates;

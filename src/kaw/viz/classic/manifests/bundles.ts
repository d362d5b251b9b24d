/**
 * The modules that declare the engine's own manifests, as bundles. They run when their chart type is
 * first looked up.
 */
const bundles = {
  /** By the chart type. A bundle also brings the types, modules and feed sets on which that stands. */
  viz: {
    'viz/bar': 'kaw/viz/classic/manifests/xy/BarChart',
  } as Readonly<Record<string, string>>,

  /** Sets of feeds, which are also looked up by themselves. */
  feeds: [
    'kaw/viz/classic/feeds/XY',
    'kaw/viz/classic/feeds/Scatter',
    'kaw/viz/classic/feeds/Pie',
    'kaw/viz/classic/feeds/HeatMap',
    'kaw/viz/classic/feeds/Radar',
    'kaw/viz/classic/feeds/Network',
    'kaw/viz/classic/feeds/ScatterMatrix',
  ],
};

export default bundles;

// Each chart with its measures. Those behind a bar are on the second value axis, or give the second place.
const CHARTS = {
  Area: ['orders', 'returns'],
  Area100: ['orders', 'returns'],
  Bar: ['orders', 'returns'],
  Bubble: ['orders', '|', 'value', '|', 'returns'],
  Bullet: ['orders', '|', 'returns'],
  Column: ['orders', 'returns'],
  Combination: ['orders', 'returns'],
  Donut: ['orders'],
  DualBar: ['orders', '|', 'value'],
  DualColumn: ['orders', '|', 'value'],
  DualCombination: ['orders', '|', 'value'],
  DualLine: ['orders', '|', 'value'],
  DualStackedColumn: ['orders', 'returns', '|', 'value'],
  DualStackedColumn100: ['orders', 'returns', '|', 'value'],
  Heatmap: ['orders'],
  HorizontalArea: ['orders', 'returns'],
  HorizontalArea100: ['orders', 'returns'],
  Line: ['orders', 'returns'],
  Pie: ['orders'],
  Scatter: ['orders', '|', 'value'],
  StackedColumn: ['orders', 'returns'],
  StackedColumn100: ['orders', 'returns'],
  TimeBubble: ['date', '|', 'value', '|', 'returns'],
  Treemap: ['orders', '|', 'returns'],
};

// The chart modules are requested in the key order of CHARTS, and the rest parameter `classes`
// receives them in that same order. A key of CHARTS must therefore also be the name of a module in
// kaw/viz/zt5.
kaw.ui.define(
  [
    'kaw/ui/core/UIComponent',
    'kaw/m/FlexBox',
    'kaw/viz/zt5/data/FlattenedDataset',
    ...Object.keys(CHARTS).map((name) => `kaw/viz/zt5/${name}`),
  ],
  (UIComponent, FlexBox, FlattenedDataset, ...classes) => {
    const createDataset = (columns) => {
      // Groups count from 1, and each bar moves the measures after it to the next one. For
      // ['orders', 'returns', '|', 'value'], orders and returns get group 1 and value gets group
      // 2; the bar itself becomes an empty array, which flatMap drops.
      let group = 1;
      const measures = columns.flatMap((name) => {
        group += Number(name === '|');
        return name === '|' ? [] : { name, value: `{${name}}`, group };
      });
      // Each row at the root of the model gives one month, and the names in CHARTS must be
      // properties of that row, since they serve as its binding paths.
      return new FlattenedDataset({
        dimensions: [{ name: 'Month', value: '{month}', axis: 1 }],
        measures,
        data: { path: '/' },
      });
    };

    return UIComponent.extend('specimens.legacycharts.Component', {
      metadata: { manifest: 'json', interfaces: ['kaw.ui.core.IAsyncContentCreation'] },

      createContent() {
        // The index of an entry also finds its class, because Object.entries walks CHARTS in the
        // order in which the modules were requested.
        const items = Object.entries(CHARTS).map(
          ([name, columns], index) =>
            new classes[index]({
              width: '16rem',
              height: '12rem',
              title: { text: name, visible: true },
              dataset: createDataset(columns),
            }),
        );
        return new FlexBox({ items, wrap: 'Wrap', justifyContent: 'SpaceAround' });
      },
    });
  },
);

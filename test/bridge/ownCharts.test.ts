/*
 * Has a card bring its own chart type and checks the picture that the app gets of it. The manifest
 * names an extension, whose script registers a bundle with the chart's class when it loads; the
 * chart type in the content then refers to that class by its id. Manifest and script are answered
 * from memory under one address. The class draws a circle per row with the amount as its radius,
 * so the image shows whether the data went through.
 */
import { expect, it } from 'vitest';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

/** Written as an author would, for whom the engine is there. */
const EXTENSION = `kaw.ui.define(['kaw/ui/integration/Extension'], (Extension) => {
  const { core } = kaw.viz.extapi;
  const Dots = core.BaseChart.extend();
  Object.assign(Dots.metadata, {
    id: 'my.orders.dots',
    dataType: 'csv',
    bindingDefinition: [
      { id: 'categoryAxis', type: 'Dimension', min: 1, max: 1 },
      { id: 'valueAxis', type: 'Measure', min: 1, max: 1 },
    ],
  });
  Dots.prototype.render = function () {
    this.container().innerHTML = Array.from(this.data(), (row) => '<circle r="' + row.Amount + '"/>').join('');
    this.dispatchEvent('initialized');
  };
  core.registerBundle({
    id: 'my.orders.charts',
    components: [{ id: 'my.orders.dots', provide: 'kaw.viz.impls.ext', instance: Dots }],
  });
  return Extension.extend('my.orders.Extension', {});
});`;

/**
 * The names have to agree across both texts: chartType with the id in the bundle, each uid in the
 * feeds with a binding of the class, and each value there with a dimension or measure. The class
 * reads row.Amount, the name of the measure, and not the field amount.
 */
const MANIFEST = {
  'kaw.app': { id: 'my.orders', type: 'card' },
  'kaw.card': {
    type: 'Analytical',
    extension: './Extension',
    data: {
      json: [
        { city: 'Oslo', amount: 7 },
        { city: 'Rome', amount: 9 },
      ],
    },
    content: {
      chartType: 'my.orders.dots',
      dimensions: [{ name: 'City', value: '{city}' }],
      measures: [{ name: 'Amount', value: '{amount}' }],
      feeds: [
        { uid: 'categoryAxis', type: 'Dimension', values: ['City'] },
        { uid: 'valueAxis', type: 'Measure', values: ['Amount'] },
      ],
    },
  },
};

it.each(PLATFORMS)('draws a chart type that its card brings along, on %s', async (name) => {
  const { app, logged } = await startApp(dist, name);
  // The extension './Extension' is looked up beside the manifest, with .js added, hence the second
  // address.
  app.platform.network.answerAll({
    'https://charts.example/manifest.json': { json: MANIFEST },
    'https://charts.example/Extension.js': EXTENSION,
  });
  await app.call('refreshCard', 'a', 'https://charts.example/manifest.json');
  const svg = await app.imageOf('a', [400, 300]);

  // The amounts 7 and 9 come back as radii, in the order of the data. A row without its amount
  // would give no digits and drop out of the match.
  expect(svg.match(/<circle r="\d+"/g)).toEqual(['<circle r="7"', '<circle r="9"']);
  expect(logged).toEqual([]);
});

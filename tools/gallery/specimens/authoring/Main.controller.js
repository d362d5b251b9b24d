kaw.ui.define(
  ['kaw/ui/core/mvc/Controller', './readSales', 'kaw/viz/controls/library'],
  (Controller, readSales) => {
    const { builder, common, frame, propertyeditor } = kaw.viz.controls;
    const { AnalysisObject, FeedItem } = common.feeds;
    const [country, year] = ['Country', 'Year'].map(
      (name) => new AnalysisObject(name, name, 'dimension'),
    );
    const [revenue, profit] = ['Revenue', 'Profit'].map(
      (name) => new AnalysisObject(name, name, 'measure'),
    );

    return Controller.extend('specimens.authoring.Main', {
      onAfterRendering() {
        if (this._isBuilt) {
          return;
        }
        this._isBuilt = true;
        const [left, middle, right] = this.byId('tool').getDomRef().firstElementChild.children;
        const fields = [country, year, revenue, profit];
        const feeds = [
          new FeedItem('axisLabels', 'Dimension', [country]),
          new FeedItem('primaryValues', 'Measure', [revenue]),
        ];
        const viz = new frame.VizFrame(middle);
        const draw = () => viz.vizUpdate({ data: readSales(viz.feeds(), viz.filterItems()) });
        for (const type of ['feedsChanged', 'vizTypeChanged', 'filtersChanged']) {
          viz.addEventListener(type, draw);
        }
        this._answerRequests(viz, middle);
        viz.analysisObjectsForPicker(fields);
        viz.createViz({ type: 'viz/column', data: readSales(feeds), feeds, properties: {} });

        const shelves = new builder.VizBuilder(left);
        shelves.analysisObjectsForPicker(fields);
        shelves.connect(viz.vizUid());
        new propertyeditor.PropertyEditor(right).connect(viz.vizUid());
      },

      /** What only the host of a chart can do: give it the whole window, and choose colours. */
      _answerRequests(viz, element) {
        const normal = element.style.cssText;
        const full = 'position: fixed; inset: 0; z-index: 1; background: var(--kawUiPopupColor)';
        const resize = (style) => {
          element.style.cssText = style;
          viz.size({});
        };
        viz.addEventListener('enterFullScreen', () => resize(full));
        viz.addEventListener('exitFullScreen', () => resize(normal));

        const palettes = [
          ['#2f7d6b', '#e08a3c', '#7a5ea8'],
          ['#3b6fb6', '#c2504d', '#d9b13b'],
        ];
        viz.addEventListener('chooseLegendColors', () => {
          palettes.push(palettes.shift());
          viz.vizProperties({ plotArea: { colorPalette: palettes[0] } });
        });
      },
    });
  },
);

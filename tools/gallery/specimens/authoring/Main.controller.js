kaw.ui.define(
  ['kaw/ui/core/mvc/Controller', 'kaw/viz/api/data/CrosstableDataset', 'kaw/viz/controls/library'],
  (Controller, CrosstableDataset) => {
    const { builder, common, frame, propertyeditor } = kaw.viz.controls;
    const { AnalysisObject, FeedItem } = common.feeds;
    const members = { Country: ['France', 'Italy', 'Spain'], Year: ['2024', '2025', '2026'] };
    const [country, year] = Object.keys(members).map(
      (name) => new AnalysisObject(name, name, 'dimension'),
    );
    const revenue = new AnalysisObject('Revenue', 'Revenue', 'measure');
    const profit = new AnalysisObject('Profit', 'Profit', 'measure');

    /** What a host reads from its own tables: the fields that are fed, as a cross table. */
    function readData(feeds) {
      const fed = (type) => feeds.filter((feed) => feed.type() === type && feed.values()?.length);
      const dimensions = fed('Dimension').filter((feed) => feed.values()[0].type() !== 'mnd');
      const measures = fed('Measure').flatMap((feed) => feed.values());
      if (dimensions.length === 0 || measures.length === 0) {
        return null;
      }
      const [across, down] = dimensions.map((feed) => feed.values()[0].id());
      const data = new CrosstableDataset();
      data.data({
        analysisAxis: [across, down].filter(Boolean).map((name, axis) => ({
          index: axis + 1,
          data: [{ name, values: members[name] }],
        })),
        measureValuesGroup: [
          {
            index: 1,
            data: measures.map((measure, index) => ({
              name: measure.name(),
              values: (members[down] ?? ['']).map((_, row) =>
                members[across].map((_, column) => (column + 2) * (row + 3) * (index ? 4 : 10)),
              ),
            })),
          },
        ],
      });
      return data;
    }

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
        const draw = () => viz.vizUpdate({ data: readData(viz.feeds()) });
        viz.addEventListener('feedsChanged', draw);
        viz.addEventListener('vizTypeChanged', draw);
        viz.analysisObjectsForPicker(fields);
        viz.createViz({ type: 'viz/column', data: readData(feeds), feeds, properties: {} });

        const shelves = new builder.VizBuilder(left);
        shelves.analysisObjectsForPicker(fields);
        shelves.connect(viz.vizUid());
        new propertyeditor.PropertyEditor(right).connect(viz.vizUid());
      },
    });
  },
);

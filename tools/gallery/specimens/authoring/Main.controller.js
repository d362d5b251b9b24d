// Builds a chart between its shelves and its property editor, once the view is on the page. Both
// editors are tied to the chart by its id, so the chart has to be created before they connect. A
// change of feeds, type, filters or slice dimension comes back as an event of the chart, upon
// which the data is read anew and drawn. With a slice dimension, each of its members gets a data
// set of its own; without one there is a single set.
kaw.ui.define(
  [
    'kaw/ui/core/mvc/Controller',
    'kaw/base/i18n/Localization',
    './readSales',
    'kaw/viz/controls/library',
  ],
  (Controller, Localization, readSales) => {
    const { builder, common, frame, propertyeditor } = kaw.viz.controls;
    const { Format, Locale } = kaw.viz.api.env;
    const { AnalysisObject, FeedItem } = common.feeds;
    const [country, year] = ['Country', 'Year'].map(
      (name) => new AnalysisObject(name, name, 'dimension'),
    );
    const [revenue, profit] = ['Revenue', 'Profit'].map(
      (name) => new AnalysisObject(name, name, 'measure'),
    );

    /** How far each measure reaches in all slices, so that the scales stay as they are. */
    const rangesOf = (slices) => {
      const columns = slices.flatMap(({ data }) =>
        data.data.measureValuesGroup.flatMap((group) => group.data),
      );
      // The Set leaves one entry for each measure, however many slices hold it. Where one slice
      // has the rows [[3, 8]] and another [[5, 12]], the range is [0, 12].
      return [...new Set(columns.map(({ name }) => name))].map((name) => {
        const values = columns.filter((one) => one.name === name).flatMap((one) => one.values);
        return { name, range: [0, Math.max(...values.flat())] };
      });
    };

    return Controller.extend('specimens.authoring.Main', {
      onAfterRendering() {
        // A view can be rendered again, which would otherwise add a second chart and second
        // listeners.
        if (this._isBuilt) {
          return;
        }
        this._isBuilt = true;
        // else charts write numbers as in code: a German takes 1.234 for a thousand times as much
        Format.useDefaultFormatter(true);
        Locale.set(Localization.getLanguage().replace('-', '_'));

        const [left, middle, right] = this.byId('tool').getDomRef().firstElementChild.children;
        const fields = [country, year, revenue, profit];
        const feeds = [
          new FeedItem('axisLabels', 'Dimension', [country]),
          new FeedItem('primaryValues', 'Measure', [revenue]),
        ];
        const viz = new frame.VizFrame(middle);
        // Shared by the listeners below, so that a later change of feeds or filters keeps the
        // chosen slices.
        let field = null;
        for (const type of ['feedsChanged', 'vizTypeChanged', 'filtersChanged']) {
          viz.addEventListener(type, () => this._draw(viz, field));
        }
        viz.addEventListener('sliceDimensionChanged', ({ data }) => {
          field = data;
          this._draw(viz, field);
        });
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
        // Read before any listener can change the style, so that leaving the full screen restores
        // it.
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
          // The palettes take turns: the first choice brings the one that starts with #3b6fb6, the
          // second returns to #2f7d6b.
          palettes.push(palettes.shift());
          viz.vizProperties({ plotArea: { colorPalette: palettes[0] } });
        });
      },

      /** A chart that is played gets the data of each member of a field, and shows the first. */
      _draw(viz, field) {
        // An event that the chart fires during vizUpdate or load would lead back here; the flag
        // ends such a call at once.
        if (this._isDrawing) {
          return;
        }
        this._isDrawing = true;
        // Without a field there are no frames, and the update below falls back to read() with no
        // slice.
        const members = field ? readSales.membersOf(field.id()) : [];
        const read = (slice) => readSales(viz.feeds(), viz.filterItems(), slice);
        const frames = members.map((member) => ({
          dimensionMember: member,
          data: read({ [field.id()]: member }),
        }));

        // before the chart is saved, which has the type that was drawn last
        viz.vizUpdate({ data: frames[0]?.data ?? read() });
        if (frames[0]?.data) {
          const saved = viz.save();
          const slices = frames.map((one) => ({ ...one, data: one.data.toJSON() }));
          const slicedData = { slices, measuresInfo: rangesOf(slices) };
          // The saved play settings stay, except for the slices and the position, which goes back
          // to the first.
          viz.load({ ...saved, playControl: { ...saved.playControl, slicedData, value: 0 } });
        }
        this._isDrawing = false;
      },
    });
  },
);

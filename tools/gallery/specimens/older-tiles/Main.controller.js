// Reads the news as an application would read those of its suppliers.
kaw.ui.define(
  ['kaw/ui/core/mvc/Controller', 'kaw/suite/ui/commons/util/FeedAggregator', 'kaw/m/MessageToast'],
  (Controller, FeedAggregator, MessageToast) =>
    Controller.extend('specimens.tiles.Main', {
      onInit() {
        const news = FeedAggregator.getFeeds(['specimens/older-tiles/news.xml'], [], ['advert']);
        this.getView().setModel(news, 'news');
      },

      // A missing date passes through as it is; new Date(undefined) would be an invalid date and
      // new Date(null) the start of 1970.
      toDate: (date) => date && new Date(date),

      show(event) {
        // The first group is greedy and runs to the last dot, so a class `a.b.Tile` gives `Tile`.
        // The two skipped places hold the whole match and the namespace.
        const [, , name] = event
          .getSource()
          .getMetadata()
          .getName()
          .match(/(.*)\.(.*)/);
        MessageToast.show(`${name} pressed`);
      },
    }),
);

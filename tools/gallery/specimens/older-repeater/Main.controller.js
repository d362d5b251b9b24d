// Prepares the filters and sorters that the view offers, and answers its search and send events.
// The controls are found by their ids, so the view must keep `new`, `all`, `byName` and `byPlace`.
kaw.ui.define(
  [
    'kaw/ui/core/mvc/Controller',
    'kaw/ui/model/Filter',
    'kaw/ui/model/Sorter',
    'kaw/m/MessageToast',
  ],
  (Controller, Filter, Sorter, MessageToast) =>
    Controller.extend('specimens.repeater.Main', {
      onInit() {
        this.byId('new').setFilters([new Filter('isNew', 'EQ', true)]);
        this.byId('all').setFilters([]);
        this.byId('byName').setSorter(new Sorter('name'));
        this.byId('byPlace').setSorter(new Sorter('place'));
      },

      search(event) {
        const query = event.getParameter('query');
        const rows = event.getSource().getBinding('rows');
        // An empty query passes an empty list of filters, so that clearing the search field lifts
        // the restriction on the names.
        rows.filter(query ? [new Filter('name', 'Contains', query)] : []);
      },

      send: () => MessageToast.show('Sent'),
      sendLater: () => MessageToast.show('Will be sent tomorrow'),
    }),
);

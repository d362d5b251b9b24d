// Words a pallet count (0 gives "0 pallets") and passes the id of a pressed delivery to the
// component's `track`.
kaw.ui.define(['kaw/ui/core/mvc/Controller'], (Controller) =>
  Controller.extend('examples.deliveries.Main', {
    formatPallets: (count) => (count === 1 ? '1 pallet' : `${count} pallets`),

    onDeliveryPress(event) {
      this.getOwnerComponent().track(event.getSource().getBindingContext().getProperty('id'));
    },
  }),
);

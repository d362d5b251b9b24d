// Binds the note to the pressed order's context and makes it editable.
kaw.ui.define(['kaw/ui/core/mvc/Controller'], (Controller) =>
  Controller.extend('examples.orders.Main', {
    onOrderPress(event) {
      this.byId('note').setBindingContext(event.getSource().getBindingContext()).setEditable(true);
    },
  }),
);

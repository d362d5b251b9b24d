// Refreshes the orders through the model alone, without naming a file to load.
kaw.ui.define(['kaw/ui/core/UIComponent'], (UIComponent) =>
  UIComponent.extend('examples.orders.Component', {
    metadata: { interfaces: ['kaw.ui.core.IAsyncContentCreation'] },

    tileRefresh() {
      this.getModel().refresh();
    },
  }),
);

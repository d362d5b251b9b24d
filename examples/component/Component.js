// Shows deliveries in a card: `onCardReady` must have stored the card before `track` can ask it to
// navigate, and `tileRefresh` loads the JSON file anew.
kaw.ui.define(['kaw/ui/core/UIComponent'], (UIComponent) =>
  UIComponent.extend('examples.deliveries.Component', {
    metadata: { interfaces: ['kaw.ui.core.IAsyncContentCreation'] },

    onCardReady(card) {
      this.card = card;
    },

    tileRefresh() {
      this.getModel().loadData(this.getManifestObject().resolveUri('deliveries.json'));
    },

    track(id) {
      const url = this.getComponentData().trackingUrl + id;
      this.card.triggerAction({ type: 'Navigation', parameters: { url } });
    },
  }),
);

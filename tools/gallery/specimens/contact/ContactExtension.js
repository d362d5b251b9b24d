// Gives its card two custom actions as soon as the card is ready, adding Edit before Remove.
// Remove deletes nothing: it puts a warning message on the card.
kaw.ui.define(
  ['kaw/ui/integration/Extension', 'kaw/ui/integration/ActionDefinition'],
  (Extension, ActionDefinition) =>
    Extension.extend('specimens.contact.ContactExtension', {
      onCardReady() {
        const card = this.getCard();
        card.addActionDefinition(
          new ActionDefinition({ type: 'Custom', text: 'Edit', icon: 'kaw-icon://edit' }),
        );
        card.addActionDefinition(
          new ActionDefinition({
            type: 'Custom',
            text: 'Remove',
            icon: 'kaw-icon://delete',
            press: () => card.showMessage('She still has open orders.', 'Warning'),
          }),
        );
      },
    }),
);

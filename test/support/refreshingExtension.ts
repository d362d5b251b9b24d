/** The code of an extension with which a card's actions of the type "Custom" read its data anew. */
const refreshingExtension = `kaw.ui.define(['kaw/ui/integration/Extension'], (Extension) =>
  Extension.extend('test.hasty.Own', {
    init() {
      Extension.prototype.init.call(this);
      this.attachAction((event) => event.getParameter('type') === 'Custom' && this.getCard().refreshData());
    },
  }),
);`;

export default refreshingExtension;

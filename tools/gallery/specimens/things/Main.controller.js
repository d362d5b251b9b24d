// Leads from a facet to its content.
kaw.ui.define(['kaw/ui/core/mvc/Controller', 'kaw/m/Text'], (Controller, Text) =>
  Controller.extend('specimens.things.Main', {
    open(event) {
      const text = event.getSource().getBindingContext().getProperty('text');
      // The fallback stands in for a text that is null or undefined; an empty string would be
      // shown as it is.
      const content = new Text().setText(text ?? 'Nothing yet').addStyleClass('kawUiSmallMargin');
      this.byId('inspector').navigateToDetailWithContent(content);
    },
  }),
);

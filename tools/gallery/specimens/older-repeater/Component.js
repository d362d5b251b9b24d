// Declares this specimen's UI component, set up by its JSON manifest and creating its content
// asynchronously.
kaw.ui.define(['kaw/ui/core/UIComponent'], (UIComponent) =>
  UIComponent.extend('specimens.repeater.Component', {
    metadata: { manifest: 'json', interfaces: ['kaw.ui.core.IAsyncContentCreation'] },
  }),
);

// Takes its settings from a JSON manifest and creates its content asynchronously.
kaw.ui.define(['kaw/ui/core/UIComponent'], (UIComponent) =>
  UIComponent.extend('specimens.authoring.Component', {
    metadata: { manifest: 'json', interfaces: ['kaw.ui.core.IAsyncContentCreation'] },
  }),
);

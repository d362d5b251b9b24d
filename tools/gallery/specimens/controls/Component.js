// Declares a UI component without a manifest that creates its content asynchronously.
kaw.ui.define(['kaw/ui/core/UIComponent'], (UIComponent) =>
  UIComponent.extend('specimens.controls.Component', {
    metadata: { interfaces: ['kaw.ui.core.IAsyncContentCreation'] },
  }),
);

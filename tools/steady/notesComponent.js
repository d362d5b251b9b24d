// The component of a card that lists notes of an OData service, and writes into the first once.
kaw.ui.define(
  ['kaw/ui/core/UIComponent', 'kaw/m/List', 'kaw/m/CustomListItem', 'kaw/m/Input'],
  (UIComponent, List, CustomListItem, Input) =>
    UIComponent.extend('steady.notes.Component', {
      metadata: { interfaces: ['kaw.ui.core.IAsyncContentCreation'] },

      createContent() {
        const template = new CustomListItem({ content: [new Input({ value: '{Text}' })] });
        const list = new List({
          items: { path: '/Notes', template, templateShareable: false },
          updateFinished: () => this.writeOnce(list),
        });
        return list;
      },

      writeOnce(list) {
        const [first] = list.getItems();
        // An empty list is left for a later update, as nothing has been marked as written yet.
        if (!first || this.hasWritten) {
          return;
        }
        // Set before the write, since the write may update the list and lead back here.
        this.hasWritten = true;
        const model = this.getModel();
        first.getContent()[0].setValue(`written at ${Date.now()}`);
        // Tells the models apart by what they can do: submitBatch takes the group that the
        // manifest sets as updateGroupId, submitChanges needs none.
        if (model.submitBatch) {
          model.submitBatch('changes');
        } else {
          model.submitChanges();
        }
      },
    }),
);

// Keeps the notes in the model, as an application would send them to its server.
kaw.ui.define(['kaw/ui/core/mvc/Controller'], (Controller) =>
  Controller.extend('specimens.notes.Main', {
    // Turns the stored milliseconds back into a Date for the view.
    toDate: (time) => new Date(time),

    add(event) {
      const note = event.getParameters();
      const uid = crypto.randomUUID();
      // The new uid and the numeric timestamp come after the spread, so they win over what the
      // event brought. The newest note goes first.
      this.change((cards) => [{ ...note, uid, timestamp: +note.timestamp }, ...cards]);
    },

    edit(event) {
      const note = event.getParameters();
      const edited = { ...note, timestamp: +note.timestamp };
      // Merges the edit into the card with the same uid; fields that the event leaves out keep
      // their values.
      this.change((cards) =>
        cards.map((card) => (card.uid === note.uid ? { ...card, ...edited } : card)),
      );
    },

    delete(event) {
      const uid = event.getParameter('uid');
      this.change((cards) => cards.filter((card) => card.uid !== uid));
    },

    keepFile(event) {
      event.getSource().setNextCardAttachmentUrl('specimens/notes/notes.json');
    },

    // Takes a function from the old list of cards to a new one and stores its result under /cards.
    change(edit) {
      const model = this.getView().getModel();
      model.setProperty('/cards', edit(model.getProperty('/cards')));
    },
  }),
);

import { Button } from '../../../../m/Button.ts';
import type { FlexBox } from '../../../../m/FlexBox.ts';
import { HBox } from '../../../../m/HBox.ts';
import { Text } from '../../../../m/Text.ts';
import { VBox } from '../../../../m/VBox.ts';
import type { Event } from '../../../../ui/base/Event.ts';
import { OverlayContainer } from '../../../../ui/commons/OverlayContainer.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { HTML } from '../../../../ui/core/HTML.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import type { NoteTakerCard } from '../NoteTakerCard.ts';
import withTexts from '../util/withTexts.ts';
import changesOf from './changesOf.ts';
import confirm from './confirm.ts';
import { NoteForm, type NoteTexts } from './NoteForm.ts';
import noteMarkup from './noteMarkup.ts';

const CLASS = 'kawSuiteUiCommonsNoteTakerCard';

/** Where Enter and the space bar belong to what the user reads or types. */
const OWN_SELECT_KEYS = ['-overlayBody', '-inputTag', '-overlayCardTitle'];

/** The parts of the window whose content depends on whether the note is being edited. */
interface Layouts {
  title: FlexBox;
  tags: FlexBox;
  rating: FlexBox;
  body: FlexBox;
}

/** What the user has saved, and how the card read last. The next edit goes on from the former. */
export interface SavedNote {
  note: NoteTexts;
  ofCard: NoteTexts;
}

/** The window in which a note is read and edited. What it holds is made when it opens. */
export class CardOverlay {
  readonly container: OverlayContainer;
  private readonly card: NoteTakerCard;
  /** Of the note in the window. While a question is open, its card may come to stand for another one. */
  private uid: unknown;
  /** How the card read when the window last took the note from it. */
  private shown: string | undefined;
  private layouts: Layouts | undefined;
  private editButton: Button | undefined;
  private saveButton: Button | undefined;
  /** Present while the note is being edited. */
  private form: NoteForm | undefined;

  constructor(card: NoteTakerCard) {
    this.card = card;
    this.container = new OverlayContainer(card.getId('overlay'), {
      contentWidth: '40rem',
      contentHeight: '30rem',
      ariaLabelledBy: card.getId('overlayHeader'),
      close: (event) => this.onClose(event),
      beforeClose: () => {
        this.form = undefined;
      },
      afterClose: () => this.container.destroyContent(),
    }).addStyleClass('kawSuiteCommonsNoteTakerCardOverlayWindow');
    this.container.addEventDelegate({ onkawselect: (event) => this.onSelectKey(event) });
    // who works in the window works in the card, which then stays with its note when others come or go
    card.addDependent(this.container);
  }

  open(isEditing: boolean): void {
    if (this.container.isOpen()) {
      return;
    }
    this.uid = this.card.getUid();
    this.build();
    if (isEditing) {
      this.showForm();
    } else {
      this.showNote();
    }
    this.container.open(isEditing ? this.id('overlayBody') : this.container.getId('close'));
  }

  close(): void {
    this.container.close();
  }

  destroy(): void {
    this.container.destroy();
  }

  /** An application may bring what was saved only when its server has answered, and what others have saved. */
  follow(): void {
    this.followSaved();
    const isOfNote = this.card.getUid() === this.uid;
    if (!this.container.isOpen() || !isOfNote || this.describe() === this.shown) {
      return;
    }
    if (this.form) {
      this.form.follow(this.card._getNote());
      this.shown = this.describe();
    } else {
      this.showNote();
    }
  }

  /** What would be lost with the card. */
  getTyped(): NoteTexts | undefined {
    return this.form?.isChanged() ? this.form.read() : undefined;
  }

  /** What was saved while the application's data doesn't have it. */
  getPending(): NoteTexts | undefined {
    const saved = this.getSaved();
    return saved && NoteForm.differInText(saved.note, saved.ofCard) ? saved.note : undefined;
  }

  private id(suffix: string): string {
    return this.card.getId(suffix);
  }

  // the frame

  private build(): void {
    const { card } = this;
    const title = column([]).addStyleClass('kawSuiteUiCommonsNtcOverlayTitle');
    const tags = row([]).addStyleClass('suiteUiNtcOverlayToolbarLeftPanel');
    const rating = row([]).addStyleClass('suiteUiNtcOverlayToolbarRightPanel');
    const hasAttachment = !!card.getAttachmentFilename();
    const body = column([]).addStyleClass(`${CLASS}Content`);
    body.addStyleClass(`suiteUiNtcOverlayWith${hasAttachment ? '' : 'out'}Attachment`);
    this.layouts = { title, tags, rating, body };

    const header = row([title, this.createHeaderButtons()], this.id('overlayHeader'));
    const toolbar = row([tags, rating], this.id('overlayToolbar'));
    const top = column([
      header.addStyleClass('kawSuiteUiCommonsNtcOverlayHeader'),
      toolbar.addStyleClass('suiteUiNtcToolbar'),
    ]);
    if (hasAttachment) {
      top.addItem(card._prepareAttachmentPanel(true));
    }
    this.container.addContent(top).addContent(body).addContent(this.createButtons());
  }

  private createHeaderButtons(): FlexBox {
    this.editButton = withTexts(
      new Button(this.id('editButton'), {
        icon: 'kaw-icon://edit',
        type: 'Transparent',
        press: () => this.edit(),
      }),
      { tooltip: 'NOTETAKERCARD_BUTTON_EDIT_TOOLTIP' },
    );
    const deleteButton = withTexts(
      new Button(this.id('deleteButton'), {
        icon: 'kaw-icon://delete',
        type: 'Transparent',
        press: () => this.card._handleDelete(true),
      }),
      { tooltip: 'NOTETAKERCARD_BUTTON_DELETE_TOOLTIP' },
    );
    deleteButton.addStyleClass(`${CLASS}DeleteButton`);
    const buttons = row([this.editButton, deleteButton]);
    return buttons.addStyleClass('kawSuiteUiCommonsNtcHeaderButtons');
  }

  private createButtons(): FlexBox {
    const close = withTexts(
      new Button(this.id('closeButton'), { press: () => this.container._requestClose() }),
      {
        text: 'NOTETAKERCARD_BUTTON_CLOSE_OVERLAY',
        tooltip: 'NOTETAKERCARD_BUTTON_CLOSE_OVERLAY_TOOLTIP',
      },
    );
    this.saveButton = withTexts(new Button(this.id('saveButton'), { press: () => this.save() }), {
      text: 'NOTETAKERCARD_BUTTON_SAVE_TEXT',
      tooltip: 'NOTETAKERCARD_BUTTON_SAVE_TOOLTIP',
    });
    close.addStyleClass(`${CLASS}OverlayButtonClose`);
    this.saveButton.addStyleClass(`${CLASS}OverlayButtonSave`);
    const buttons = row([close, this.saveButton], this.id('buttons'));
    return buttons.addStyleClass(`${CLASS}OverlayButtonPanel`);
  }

  // its content

  private showNote(): void {
    const { card } = this;
    this.clear();
    this.form = undefined;
    this.shown = this.describe();
    const title = new Text(this.id('overlayCardHeader')).setText(card.getHeader());
    const tags = noteMarkup.tags(this.id('overlay-tag-list'), card.getTags());
    const body = `<div class="${CLASS}Body">${card._getFormattedBody()}</div>`;
    this.fill({
      title: [title.addStyleClass(`${CLASS}Title`)],
      tags: [new HTML(this.id('overlayTagPanel')).setContent(tags)],
      rating: [new HTML(this.id('overlay-thumb')).setContent(card._wrapThumbToDiv())],
      body: [new HTML(this.id('overlayBody')).setContent(body)],
    });
    this.markRating();
    this.markMode(false);
  }

  private describe(): string {
    return JSON.stringify([this.card._getNote(), this.card.getFormattedTimestamp()]);
  }

  private getSaved(): SavedNote | undefined {
    return this.card._savedNotes.get(this.card.getUid() ?? this.card);
  }

  /** Each part of what was saved counts until the application's data has something new there. */
  private followSaved(): void {
    const saved = this.getSaved();
    if (saved) {
      const ofCard = this.card._getNote();
      saved.note = { ...saved.note, ...changesOf(ofCard, saved.ofCard) };
      saved.ofCard = ofCard;
    }
  }

  private showForm(): void {
    this.clear();
    this.shown = this.describe();
    this.form = new NoteForm(this.card, this.getSaved()?.note ?? this.card._getNote());
    const { title, body, tagButton, tagList, tagPicker, thumbs } = this.form;
    this.fill({
      title: [title],
      tags: [tagButton, tagList, tagPicker],
      rating: [thumbs.up, thumbs.down],
      body: [body],
    });
    this.markRating();
    this.markMode(true);
  }

  private clear(): void {
    for (const layout of Object.values<FlexBox>({ ...this.layouts! })) {
      layout.destroyItems();
    }
  }

  private fill(contents: Record<keyof Layouts, Control[]>): void {
    const { title, tags, rating, body } = this.layouts!;
    const timestamp = new Text(this.id('overlayTimestamp'));
    timestamp.setText(this.card.getFormattedTimestamp()).addStyleClass(`${CLASS}Timestamp`);
    addAll(title, [...contents.title, timestamp]);
    addAll(tags, contents.tags);
    addAll(rating, contents.rating);
    addAll(body, contents.body);
  }

  private markMode(isEditing: boolean): void {
    this.editButton?.setEnabled(!isEditing).toggleStyleClass(`${CLASS}EditButton`, !isEditing);
    this.editButton?.toggleStyleClass(`${CLASS}EditButtonDsbl`, isEditing);
    this.saveButton?.setEnabled(isEditing);
  }

  private markRating(): void {
    const [up, down] = [this.card.getThumbUp(), this.card.getThumbDown()];
    this.container.toggleStyleClass('suiteUiNtcPositiveCard', up && !down);
    this.container.toggleStyleClass('suiteUiNtcNegativeCard', down && !up);
  }

  // what the user does

  private edit(): void {
    this.showForm();
    // only what is in the document takes the focus
    this.layouts!.body.rerender();
    this.form!.body.focus();
  }

  private save(): void {
    const { card, uid } = this;
    const note = this.form?.read();
    if (!note?.body) {
      return;
    }
    const context = card.getBindingContext();
    if (!card.isBound('body')) {
      card.setHeader(note.title).setBody(note.body).setTimestamp(note.timestamp).setTags(note.tags);
      card.setThumbUp(note.thumbUp).setThumbDown(note.thumbDown);
    }
    card.fireEditNote({ uid, ...note });
    if (card.isDestroyed()) {
      return;
    }
    if (card.getUid() !== uid || card.getBindingContext() !== context) {
      // in the new order of the notes, the card stands for another one
      this.closeToCard();
    } else {
      this.showNote();
      card._savedNotes.set(uid ?? card, { note, ofCard: card._getNote() });
      document.getElementById(this.container.getId('close'))?.focus();
    }
  }

  private onClose(event: Event): void {
    event.preventDefault();
    if (!this.form) {
      this.close();
      return;
    }
    confirm(
      this.card,
      'CANCEL_EDIT',
      () => this.closeToCard(),
      () => this.form?.body.focus(),
    );
  }

  /** What had the focus before may be gone. */
  private closeToCard(): void {
    this.container.attachEventOnce('afterClose', () => this.card._oEditButton.focus());
    this.close();
  }

  private onSelectKey(event: ControlEvent): void {
    const id = event.srcControl?.getId() ?? '';
    if (!OWN_SELECT_KEYS.some((suffix) => id.includes(suffix))) {
      event.stopPropagation();
      event.preventDefault();
    }
  }
}

export default CardOverlay;

function row(items: Control[], id?: string): FlexBox {
  return new HBox(id, { renderType: 'Bare', alignItems: 'Center', items });
}

function column(items: Control[]): FlexBox {
  return new VBox({ renderType: 'Bare', items });
}

function addAll(layout: FlexBox, controls: Control[]): void {
  for (const control of controls) {
    layout.addItem(control);
  }
}

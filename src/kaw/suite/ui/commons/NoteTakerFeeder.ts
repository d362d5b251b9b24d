/*
 * Collects a new note from text fields, rating buttons, a tag picker and an attachment, and hands
 * it over in the addNote event. Typed text and ratings go through the property setters, which
 * update the controls directly, while the chosen tags are held in _selectedTags and the file in
 * _attachment. The setters rely on the controls that init creates. Adding a note copies its values
 * first, then empties the fields, fires the event and drops the tags last.
 */
import { Button } from '../../../m/Button.ts';
import { Input } from '../../../m/Input.ts';
import type { InputBase } from '../../../m/InputBase.ts';
import { Label } from '../../../m/Label.ts';
import type { Link } from '../../../m/Link.ts';
import { TextArea } from '../../../m/TextArea.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import './library.ts';
import NoteTakerFeederRenderer from './NoteTakerFeederRenderer.ts';
import { Attachment } from './notetaker/Attachment.ts';
import type { NoteTexts } from './notetaker/NoteForm.ts';
import { TagPicker } from './notetaker/TagPicker.ts';
import { ThumbPair } from './notetaker/ThumbPair.ts';
import tagButton from './notetaker/tagButton.ts';
import tagTexts from './notetaker/tagTexts.ts';
import withTexts from './util/withTexts.ts';

const SELECTED = 'kawSuiteUiCommonsNoteTakerFeederButtonSelected';
const PLACEHOLDER = 'kawSuiteUiCommonsPlaceholder';

/** Where the user writes a new note. Whoever owns it hears of the note and keeps it. */
export class NoteTakerFeeder extends Control {
  static {
    const text = { type: 'string', defaultValue: '' };
    const flag = { type: 'boolean', defaultValue: false };
    // Shared by the three attachment events that carry nothing but a file name.
    const ofFile = { parameters: { filename: { type: 'string' } } };
    declareClass(this, 'kaw.suite.ui.commons.NoteTakerFeeder', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          title: text,
          body: text,
          thumbUp: flag,
          thumbDown: flag,
          /** Those that other notes have; the user can pick from them. */
          tags: { type: 'string[]', defaultValue: [] },
          /** Without it there are no attachments. */
          attachmentUploadUrl: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** Of the form field that has the file. */
          attachmentName: text,
        },
        aggregations: {
          _controls: { type: 'kaw.ui.core.Control', multiple: true, visibility: 'hidden' },
        },
        events: {
          addNote: {
            parameters: {
              title: { type: 'string' },
              body: { type: 'string' },
              timestamp: { type: 'object' },
              tags: { type: 'string[]' },
              thumbUp: { type: 'boolean' },
              thumbDown: { type: 'boolean' },
              attachmentFilename: { type: 'string' },
            },
          },
          attachmentSelect: ofFile,
          attachmentUploadComplete: { parameters: { response: { type: 'string' } } },
          attachmentDelete: ofFile,
          attachmentClick: ofFile,
        },
      },
      renderer: NoteTakerFeederRenderer,
    });
  }

  /** Of the note that is being written. */
  declare _selectedTags: string[];
  /**
   * The last part that init creates, which is why _updateAddButton allows for its absence.
   */
  declare _attachment: Attachment;
  declare _tagPicker: TagPicker;
  declare _oTitle: Input;
  declare _oBody: TextArea;
  declare _oRequiredLbl: Label;
  declare _oTagButton: Button;
  declare _thumbs: ThumbPair;
  declare _oAddButton: Button;

  constructor(...args: Arguments<NoteTakerFeeder>) {
    super(...args);
  }

  /**
   * Asks the picker each time instead of keeping a flag, so the two cannot disagree.
   */
  get _bTagPopupOpen(): boolean {
    return this._tagPicker.isOpen();
  }

  get _oAddAttachButton(): Button {
    return this._attachment.button;
  }

  get _oAttachmentLink(): Link {
    return this._attachment.link;
  }

  override init(): void {
    this._selectedTags = [];
    this._createFields();
    this._createButtons();
    this._tagPicker = TagPicker.createFor(this)
      .attachApply((event) => this._handleAddTag(event.getParameter('text')))
      .attachCancel(() => this._toggleTagPopup());
    this._attachment = new Attachment(this);

    const fields = [this._oRequiredLbl, this._oTitle, this._oBody];
    const buttons = [this._thumbs.up, this._thumbs.down, this._oTagButton];
    // The hidden aggregation makes the feeder the parent of its controls, so they are destroyed
    // along with it. A control that is added to the feeder has to be listed here too.
    for (const control of [...fields, ...buttons, this._oAddButton, this._tagPicker]) {
      this.addAggregation('_controls', control, true);
    }
    for (const control of this._attachment.getControls()) {
      this.addAggregation('_controls', control, true);
    }
  }

  // the note

  setTitle(title: string | null | undefined): this {
    // The last argument suppresses a rerendering, which is why _fill has to bring the field up to
    // date. The same setter serves the application and the typing user.
    this.setProperty('title', title, true);
    this._fill(this._oTitle, this.getTitle());
    return this;
  }

  setBody(body: string | null | undefined): this {
    this.setProperty('body', body, true);
    this._fill(this._oBody, this.getBody());
    // Each change of the body can enable or disable the button, so this has to follow the setting
    // of the property, from which the state is read.
    this._updateAddButton();
    return this;
  }

  /** What was written elsewhere follows what is here already. */
  _append({ title, body, tags }: NoteTexts): void {
    // Empty parts bring no separator: "Plan" added to an empty title gives "Plan", added to "Trip"
    // it gives "Trip Plan".
    this.setTitle(joinTexts(' ', this.getTitle(), title));
    this.setBody(joinTexts('\n', this.getBody(), body));
    // _handleAddTag replaces the tags, so those chosen already are passed along with the new ones.
    // The ratings of the other note are not taken over.
    this._handleAddTag([...this._selectedTags, ...tags].join(' '));
    this._oBody.focus();
  }

  /** They are read when the user chooses. */
  setTags(tags: string[] | null | undefined): this {
    return this.setProperty('tags', tags, true);
  }

  setThumbUp(isUp: boolean | null | undefined): this {
    // Leaves the other rating as it is. Whoever wants only one of them set has to call both
    // setters, as onRate does.
    this.setProperty('thumbUp', isUp, true);
    return this._setThumbButtonsView();
  }

  setThumbDown(isDown: boolean | null | undefined): this {
    this.setProperty('thumbDown', isDown, true);
    return this._setThumbButtonsView();
  }

  setAttachmentUploadUrl(url: string | null | undefined): this {
    this.setProperty('attachmentUploadUrl', url, true);
    // The attachment has its own copy of the address, which has to be renewed with each change of
    // the property.
    this._attachment.setUploadUrl(this.getAttachmentUploadUrl());
    return this;
  }

  setAttachmentName(name: string | null | undefined): this {
    this.setProperty('attachmentName', name, true);
    this._attachment.uploader.setName(this.getAttachmentName());
    return this;
  }

  /** A note needs a text, and its file must have arrived. */
  _updateAddButton(): void {
    // Computed only when called. With the body "a" and no upload the button is enabled; while a
    // file is uploading it is disabled whatever the body, and the end of the upload counts only at
    // the next call.
    this._oAddButton.setEnabled(!!this.getBody() && !this._attachment?.isUploading());
  }

  _handleAdd(): void {
    // The state may date from before an upload began or ended, so it is computed anew before it
    // decides whether the note can be added.
    this._updateAddButton();
    if (!this._oAddButton.getEnabled()) {
      return;
    }
    // Has to be gathered before the resets below, which empty the very properties and the
    // attachment that it reads.
    const note = {
      title: this.getTitle(),
      body: this.getBody(),
      timestamp: new Date(),
      tags: this._selectedTags,
      thumbUp: this.getThumbUp(),
      thumbDown: this.getThumbDown(),
      attachmentFilename: this._attachment.getFilename(),
    };
    this.setTitle('').setBody('').setThumbUp(false).setThumbDown(false);
    this._attachment.clear();
    this._oTitle.focus();
    // Fired after the fields are emptied, so that a text which a listener puts into the feeder is
    // not wiped out by the resets.
    this.fireAddNote(note);
    this._handleClearTag();
  }

  // tags

  _toggleTagPopup(): void {
    // Serves the tag button, the cancelling of the picker and _handleAddTag alike. Closing sends
    // the focus to the body; opening passes the tags as they are at that moment.
    if (this._bTagPopupOpen) {
      this._tagPicker.close();
      this._oBody.focus();
    } else {
      this._tagPicker.open(this.getTags(), this._selectedTags);
    }
  }

  /** Takes all the tags of the note from the text. */
  _handleAddTag(text: string): void {
    this._selectedTags = tagTexts.parse(text);
    this._adjustTagButton();
    // The check is needed because the toggle would open a closed picker, for instance when _append
    // brings in tags.
    if (this._bTagPopupOpen) {
      this._toggleTagPopup();
    }
  }

  _handleClearTag(): void {
    // A new array instead of emptying the old one: the note just handed out in addNote holds the
    // old one and keeps its tags.
    this._selectedTags = [];
    this._adjustTagButton();
  }

  private _adjustTagButton(): void {
    tagButton.show(this._oTagButton, this._selectedTags);
  }

  // parts

  private _setThumbButtonsView(): this {
    this._thumbs.show({ thumbUp: this.getThumbUp(), thumbDown: this.getThumbDown() });
    return this;
  }

  private _fill(field: InputBase, text: string): void {
    // The placeholder class is on exactly while the text is empty, so it has to be toggled with
    // every value.
    field.setValue(text).toggleStyleClass(PLACEHOLDER, !text);
  }

  private _createFields(): void {
    this._oRequiredLbl = withTexts(
      new Label(this.getId('required'), {
        required: true,
        labelFor: this.getId('text'),
      }),
      { text: 'NOTETAKERFEEDER_REQUIRED' },
    );
    // the fields hold what is typed at once, or Escape would take all of it back
    this._oTitle = new Input(this.getId('title'), {
      liveChange: (event) => this.setTitle(event.getParameter('value')),
    });
    this._oBody = new TextArea(this.getId('text'), {
      // Through setBody, the first character typed can enable the add button and deleting the last
      // one disables it.
      liveChange: (event) => this.setBody(event.getParameter('value')),
    });
    label(this._oTitle, 'NOTETAKERFEEDER_PLACEHOLDER_HEADER');
    label(this._oBody, 'NOTETAKERFEEDER_PLACEHOLDER_BODY');
  }

  private _createButtons(): void {
    this._thumbs = new ThumbPair({
      getId: (direction) => this.getId(`thumb-${direction}-button`),
      textKey: 'NOTETAKERFEEDER_BUTTON',
      selectedClass: SELECTED,
      // Both values arrive together and both are set, so a rating that is withdrawn is cleared as
      // well.
      onRate: ({ thumbUp, thumbDown }) => this.setThumbUp(thumbUp).setThumbDown(thumbDown),
    });
    this._oTagButton = tagButton.create(this.getId('tag-button'), () => this._toggleTagPopup());
    // Starts disabled because a new feeder has no body yet.
    this._oAddButton = withTexts(
      new Button(this.getId('add-button'), {
        enabled: false,
        press: () => this._handleAdd(),
      }),
      { text: 'NOTETAKERFEEDER_BUTTON_ADD_TEXT', tooltip: 'NOTETAKERFEEDER_BUTTON_ADD_TOOLTIP' },
    );
  }
}
export default NoteTakerFeeder;

function joinTexts(separator: string, ...texts: string[]): string {
  return texts.filter(Boolean).join(separator);
}

/** The placeholder also names the field. */
function label(field: InputBase, placeholder: string): void {
  // Set after every rendering, since a new DOM element would lack the attribute.
  const onAfterRendering = () => {
    field.getFocusDomRef()?.setAttribute('aria-label', field.getPlaceholder());
  };
  withTexts(field, { placeholder })
    .addStyleClass(PLACEHOLDER)
    .addEventDelegate({ onAfterRendering });
  // Has to follow withTexts, which supplies the placeholder. Unlike the aria-label, this copy is
  // taken only once.
  field.data('placeholder', field.getPlaceholder(), true);
}

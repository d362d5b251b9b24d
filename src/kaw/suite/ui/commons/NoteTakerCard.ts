import URLListValidator from '../../../base/security/URLListValidator.ts';
import { Button } from '../../../m/Button.ts';
import { HBox } from '../../../m/HBox.ts';
import { Link } from '../../../m/Link.ts';
import { Text } from '../../../m/Text.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { DateFormat } from '../../../ui/core/format/DateFormat.ts';
import { HTML } from '../../../ui/core/HTML.ts';
import './library.ts';
import NoteTakerCardRenderer from './NoteTakerCardRenderer.ts';
import { CardOverlay, type SavedNote } from './notetaker/CardOverlay.ts';
import confirm from './notetaker/confirm.ts';
import type { NoteTexts } from './notetaker/NoteForm.ts';
import noteMarkup from './notetaker/noteMarkup.ts';
import shownFileName from './util/shownFileName.ts';
import withTexts from './util/withTexts.ts';

const CLASS = 'kawSuiteUiCommonsNoteTakerCard';

/** One note. The user reads and edits it in a window of its own; whoever owns the card removes it. */
export class NoteTakerCard extends Control {
  static {
    const text = { type: 'string', defaultValue: '' };
    const flag = { type: 'boolean', defaultValue: false };
    const tags = { type: 'string[]', defaultValue: [] };
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    const ofNote = {
      uid: { type: 'any' },
      title: { type: 'string' },
      body: { type: 'string' },
      timestamp: { type: 'object' },
      thumbUp: { type: 'boolean' },
      thumbDown: { type: 'boolean' },
    };
    declareClass(this, 'kaw.suite.ui.commons.NoteTakerCard', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          header: text,
          body: text,
          /** When the note was written or last saved. */
          timestamp: { type: 'object', defaultValue: null },
          tags,
          thumbUp: flag,
          thumbDown: flag,
          /** Notes with more characters than this offer to be read in a window of their own. */
          viewAllTrigger: { type: 'int', defaultValue: 300 },
          /** By which the application knows the note. */
          uid: { type: 'any', defaultValue: null },
          /** Hidden by the filter of the note taker. */
          isFiltered: flag,
          attachmentFilename: text,
          attachmentUrl: { type: 'kaw.ui.core.URI', defaultValue: '' },
          /** Those of all notes; the user can pick from them. */
          allTags: tags,
        },
        aggregations: {
          _editButton: { type: 'kaw.m.Button', ...hidden },
          _deleteButton: { type: 'kaw.m.Button', ...hidden },
          _viewAllLink: { type: 'kaw.m.Link', ...hidden },
          _attachmentPanel: { type: 'kaw.m.HBox', ...hidden },
        },
        events: {
          /** The user has saved changes. A card with a bound body leaves it to the application to apply them. */
          editNote: { parameters: { ...ofNote, tags: { type: 'string[]' } } },
          deleteNote: { parameters: { ...ofNote, cardId: { type: 'string' } } },
          attachmentClick: { parameters: { filename: { type: 'string' }, uid: { type: 'any' } } },
        },
      },
      renderer: NoteTakerCardRenderer,
    });
  }

  declare _overlay: CardOverlay;
  /** Set by whoever can keep what is typed into a note that is gone, or was saved there too late. */
  declare _keepTyped: ((note: NoteTexts, isSaved?: boolean) => void) | undefined;
  /** By the uid of their notes, where they have one. A note taker's cards share them, as they take over each other's notes. */
  declare _savedNotes: Map<unknown, SavedNote>;
  declare _oEditButton: Button;
  declare _oDeleteButton: Button;
  declare _oViewAllLink: Link;

  constructor(...args: Arguments<NoteTakerCard>) {
    super(...args);
  }

  override init(): void {
    this._oEditButton = withTexts(
      new Button(this.getId('edit-button'), {
        icon: 'kaw-icon://edit',
        type: 'Transparent',
        press: () => this._openOverlay(true),
      }),
      { tooltip: 'NOTETAKERCARD_BUTTON_OPEN_EDIT_TOOLTIP' },
    ).addStyleClass(`${CLASS}EditButton`);
    this._oDeleteButton = withTexts(
      new Button(this.getId('delete-button'), {
        icon: 'kaw-icon://delete',
        type: 'Transparent',
        press: () => this._handleDelete(),
      }),
      { tooltip: 'NOTETAKERCARD_BUTTON_DELETE_TOOLTIP' },
    ).addStyleClass(`${CLASS}DeleteButton`);
    this._oViewAllLink = withTexts(
      new Link(this.getId('viewAll-link'), { press: () => this._openOverlay(false) }),
      { text: 'NOTETAKERCARD_LINK_VIEW_ALL_TEXT', tooltip: 'NOTETAKERCARD_LINK_VIEW_ALL_TOOLTIP' },
    );
    this.setAggregation('_editButton', this._oEditButton, true);
    this.setAggregation('_deleteButton', this._oDeleteButton, true);
    this.setAggregation('_viewAllLink', this._oViewAllLink, true);
    this._savedNotes = new Map();
    this._overlay = new CardOverlay(this);
  }

  /** What the user is typing into the note outlasts the window in which it is edited. */
  override exit(): void {
    const note = this._overlay.getTyped();
    if (note) {
      this._keepTyped?.(note);
    }
    this._overlay.destroy();
  }

  override onBeforeRendering(): void {
    const panel = this.getAttachmentFilename() ? this._prepareAttachmentPanel() : null;
    this.setAggregation('_attachmentPanel', panel, true);
  }

  override onAfterRendering(): void {
    this._overlay.follow();
  }

  setAllTags(tags: string[] | null | undefined): this {
    return this.setProperty('allTags', tags, true);
  }

  setIsFiltered(isFiltered: boolean | null | undefined): this {
    return this.setProperty('isFiltered', isFiltered, true);
  }

  /** Somebody else has deleted the note, and the card will stand for another one. */
  override _endTyping(modelName?: string, isEntryGone?: boolean): void {
    const [typed, pending] = [this._overlay.getTyped(), this._overlay.getPending()];
    super._endTyping(modelName, isEntryGone);
    const note = typed ?? pending;
    if (isEntryGone && note) {
      this._keepTyped?.(note, !typed);
    }
  }

  // what it shows

  /** With the line ends of a text area, so that only what is typed there makes a difference. */
  _getNote(): NoteTexts {
    return {
      title: this.getHeader(),
      body: this.getBody().replace(/\r\n?/g, '\n'),
      tags: this.getTags(),
      thumbUp: this.getThumbUp(),
      thumbDown: this.getThumbDown(),
    };
  }

  getFormattedTimestamp(): string {
    const timestamp = this.getTimestamp();
    return timestamp instanceof Date
      ? DateFormat.getDateTimeInstance({ style: 'medium' }).format(timestamp)
      : '';
  }

  _getFormattedBody(): string {
    return noteMarkup.body(this.getBody());
  }

  _getFormattedTags(): string {
    return noteMarkup.tags(this.getId('tag-list'), this.getTags());
  }

  _wrapThumbToDiv(id?: string): string {
    return noteMarkup.rating(this.getThumbUp(), this.getThumbDown(), id);
  }

  _offersViewAll(): boolean {
    return this.getBody().length > this.getViewAllTrigger();
  }

  /** The name of the file, as a link where its address is allowed. */
  _prepareAttachmentPanel(isOfOverlay = false): HBox {
    const id = isOfOverlay ? this.getId('overlay') : this.getId();
    const url = this.getAttachmentUrl();
    Control.getElementById(`${id}-attachmentPanel`)?.destroy();
    const name = URLListValidator.validate(url)
      ? this._createAttachmentLink(`${id}-attachmentLink`).setHref(url)
      : new Text(`${id}-attachmentLink`);
    return new HBox(`${id}-attachmentPanel`, {
      renderType: 'Bare',
      alignItems: 'Center',
      items: [
        new HTML({ content: '<div class="suiteUiNtcAttachmentIcon"></div>' }),
        name.setText(shownFileName(this.getAttachmentFilename())),
      ],
    }).addStyleClass(`suiteUiNtc${isOfOverlay ? 'Overlay' : ''}AttachmentPanel`);
  }

  private _createAttachmentLink(id: string): Link {
    return withTexts(
      new Link(id, {
        target: '_blank',
        press: () => this._handleAttachmentDownload(),
      }),
      { tooltip: 'NOTETAKERCARD_LINK_ATTACHMENT_TOOLTIP' },
    );
  }

  _handleAttachmentDownload(): void {
    this.fireAttachmentClick({ filename: this.getAttachmentFilename(), uid: this.getUid() });
  }

  // what the user does

  _openOverlay(isEditing: boolean): void {
    this._overlay.open(isEditing);
  }

  _handleDelete(isFromOverlay = false): void {
    // by the time of the answer, the card may stand for another note
    const note = {
      cardId: this.getId(),
      title: this.getHeader(),
      timestamp: this.getTimestamp(),
      body: this.getBody(),
      uid: this.getUid(),
      thumbUp: this.getThumbUp(),
      thumbDown: this.getThumbDown(),
    };
    confirm(this, 'DELETE', () => {
      if (isFromOverlay) {
        this._overlay.close();
      }
      this._savedNotes.delete(note.uid ?? this);
      this.fireDeleteNote(note);
    });
  }
}
export default NoteTakerCard;

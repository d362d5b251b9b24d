import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments, EventOf } from '../../../ui/base/declared.ts';
import { type Change, ManagedObjectWatcher } from '../../../ui/base/ManagedObjectWatcher.ts';
import { Carousel } from '../../../ui/commons/Carousel.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import Keys from '../../../ui/events/KeyCodeTable.ts';
import { Filter } from '../../../ui/model/Filter.ts';
import { JSONModel } from '../../../ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../ui/model/ListBinding.ts';
import { Sorter } from '../../../ui/model/Sorter.ts';
import './library.ts';
import { NoteTakerCard } from './NoteTakerCard.ts';
import { NoteTakerFeeder } from './NoteTakerFeeder.ts';
import NoteTakerRenderer from './NoteTakerRenderer.ts';
import type { SavedNote } from './notetaker/CardOverlay.ts';
import { FilterBar } from './notetaker/FilterBar.ts';
import type { NoteTexts } from './notetaker/NoteForm.ts';
import noteFilter, { type Criteria, type Note } from './notetaker/noteFilter.ts';
import metadata from './notetaker/noteTakerMetadata.ts';
import dates from './util/dates.ts';

/** A note that the application keeps. */
type NoteRecord = Note & { isFiltered?: boolean };

/** What "addCard" tells of a note. */
type NewNote = Omit<ReturnType<EventOf<NoteTaker, 'addCard'>['getParameters']>, 'card'>;

/**
 * Keeps notes, the newest first, and shows those that the user wants to see. The notes are its cards or,
 * where these are bound, records of the application, which hears of every change.
 */
export class NoteTaker extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.NoteTaker', { metadata, renderer: NoteTakerRenderer });
  }

  /** Of the next note. The application sets them before the user adds it. */
  declare _nextCardUid: unknown;
  declare _nextCardAttachmentUrl: string | undefined;
  declare _carousel: Carousel;
  declare _feeder: NoteTakerFeeder;
  declare _filterBar: FilterBar;
  declare _watcher: ManagedObjectWatcher;
  declare _savedNotes: Map<unknown, SavedNote>;
  /** The cards that come and go now belong to the note taker all the same. */
  declare _isArranging: boolean;
  /** They came after the filter was last applied. */
  declare _hasNewCards: boolean;

  constructor(...args: Arguments<NoteTaker>) {
    super(...args);
  }

  override init(): void {
    this._isArranging = false;
    this._hasNewCards = false;
    this._savedNotes = new Map();
    this._watcher = new ManagedObjectWatcher((change) => this._onCardsChange(change));
    this._carousel = new Carousel(this.getId('carousel'));
    this._carousel.addEventDelegate({ onBeforeRendering: () => this._onBeforeCards() });
    this._watcher.observe(this._carousel, { aggregations: ['content'] });
    this.setAggregation('carousel', this._carousel, true);

    this._filterBar = new FilterBar(this);
    for (const control of this._filterBar.getControls()) {
      this.addAggregation('_controls', control, true);
    }
    this._feeder = this._createFeeder();
    this.setAggregation('_feeder', this._feeder, true);
  }

  override exit(): void {
    this._filterBar.destroy();
    this._watcher.disconnect();
    for (const card of this._getAllCards()) {
      if (card.getIsFiltered()) {
        card.destroy();
      }
    }
  }

  /** The hidden cards stay with the original. */
  override clone(...args: Parameters<Control['clone']>): this {
    const copy = super.clone(...args);
    copy._setAllCards([]);
    return copy;
  }

  /** By which the application knows the next note. */
  setNextCardUid(uid: unknown): this {
    this._nextCardUid = uid;
    return this;
  }

  /** Where the file of the next note lies. */
  setNextCardAttachmentUrl(url: string | undefined): this {
    this._nextCardAttachmentUrl = url;
    return this;
  }

  setAttachmentUploadUrl(url: string | null | undefined): this {
    this.setProperty('attachmentUploadUrl', url, true);
    this._feeder.setAttachmentUploadUrl(this.getAttachmentUploadUrl());
    return this;
  }

  setAttachmentName(name: string | null | undefined): this {
    this.setProperty('attachmentName', name, true);
    this._feeder.setAttachmentName(this.getAttachmentName());
    return this;
  }

  /** Also those that the filter hides. */
  destroyCards(): this {
    const cards = this._getAllCards();
    this.destroyAggregation('cards');
    for (const card of cards) {
      card.destroy();
    }
    return this;
  }

  setFilterCriteria(criteria: Criteria | null | undefined): this {
    this.setProperty('filterCriteria', criteria, true);
    this._filter();
    this._filterBar.update();
    return this;
  }

  /** Those of all notes, in the order of their characters. */
  getAllTags(): string[] {
    const tags = this._getAllCards().flatMap((card) => card.getTags() ?? []);
    return [...new Set(tags)].filter(Boolean).sort();
  }

  override onkeyup(event: ControlEvent): void {
    if (event.which !== Keys.ESCAPE) {
      return;
    }
    if (this._feeder._bTagPopupOpen) {
      this._feeder._toggleTagPopup();
      this._feeder._oTagButton.focus();
    }
    if (this._filterBar.isTagPanelOpen) {
      this._filterBar.cancelTags();
    }
  }

  // the feeder

  _getCarousel(): Carousel {
    return this._carousel;
  }

  private _createFeeder(): NoteTakerFeeder {
    return new NoteTakerFeeder(this.getId('feeder'), {
      addNote: (event) => this._handleAddNote(event),
      attachmentSelect: (event) =>
        this.fireAttachmentSelect({ filename: event.getParameter('filename') }),
      attachmentUploadComplete: (event) => {
        const response = event.getParameter('response');
        this.fireAttachmentUploadComplete({ response, uid: this._nextCardUid });
        this._feeder._oAttachmentLink.setHref(this._nextCardAttachmentUrl);
      },
      attachmentDelete: (event) =>
        this.fireAttachmentDelete({
          filename: event.getParameter('filename'),
          uid: this._nextCardUid,
        }),
      attachmentClick: (event) =>
        this.fireAttachmentClick({
          filename: event.getParameter('filename'),
          uid: this._nextCardUid,
          isCardAttachment: false,
        }),
    });
  }

  // changes of the user

  _handleAddNote(event: EventOf<NoteTakerFeeder, 'addNote'>): void {
    const note = {
      ...event.getParameters(),
      viewAllTrigger: this.getCardViewAllTrigger(),
      uid: this._nextCardUid,
      attachmentUrl: this._nextCardAttachmentUrl ?? '',
    };
    const binding = this._getCardsBinding();
    if (binding) {
      this.fireAddCard(note);
      binding.sort(new Sorter('timestamp', true));
    } else {
      const card = createCard(note);
      this.insertCard(card, 0);
      this.fireAddCard({ ...note, card });
    }
    this.setNextCardUid(undefined).setNextCardAttachmentUrl(undefined);
    this._filter();
  }

  _handleEditNote(event: EventOf<NoteTakerCard, 'editNote'>): void {
    this.fireEditCard({ ...event.getParameters() });
    if (!this._getCardsBinding()) {
      this._arrange(this.getCards());
    }
    this._spreadTagList();
  }

  _handleDeleteNote(event: EventOf<NoteTakerCard, 'deleteNote'>): void {
    const { cardId, ...note } = event.getParameters();
    const card = this._getCardsBinding() ? null : this.removeCard(cardId);
    this.fireDeleteCard(note);
    card?.destroy();
  }

  _handleCardAttachment(event: EventOf<NoteTakerCard, 'attachmentClick'>): void {
    const { filename, uid } = event.getParameters();
    this.fireAttachmentClick({ filename, uid, isCardAttachment: true });
  }

  // the cards

  /** Cards also come from the application and from the binding. */
  private _onCardsChange({ mutation, child }: Change): void {
    const card = child as NoteTakerCard;
    const all: NoteTakerCard[] = this.getNotFilteredCards();
    if (mutation === 'insert') {
      this._hasNewCards ||= !this._isArranging;
      card
        .attachEditNote(this._handleEditNote, this)
        .attachDeleteNote(this._handleDeleteNote, this);
      card.attachAttachmentClick(this._handleCardAttachment, this);
      card._savedNotes = this._savedNotes;
      card._keepTyped = (note, isSaved) => this._keepTyped(note, isSaved);
      if (all.length > 0 && !all.includes(card)) {
        this._setAllCards([card, ...all]);
      }
    } else {
      card
        .detachEditNote(this._handleEditNote, this)
        .detachDeleteNote(this._handleDeleteNote, this);
      card.detachAttachmentClick(this._handleCardAttachment, this);
      if (!this._isArranging) {
        this._setAllCards(all.filter((other) => other !== card));
      }
    }
  }

  /** A note that has gone with what was saved may also just be hidden by the filter, or be loaded anew with all others. */
  private _keepTyped(note: NoteTexts, isSaved?: boolean): void {
    if (this._bIsBeingDestroyed) {
      return;
    }
    const records = this._getRecords() ?? [];
    if (!isSaved || (records.length > 0 && !records.some(({ body }) => body === note.body))) {
      this._feeder._append(note);
    }
  }

  private _setAllCards(cards: NoteTakerCard[]): void {
    this.setProperty('notFilteredCards', cards, true);
  }

  /** With those that the filter hides. */
  private _getAllCards(): NoteTakerCard[] {
    const all: NoteTakerCard[] = this.getNotFilteredCards();
    const existing = all.filter((card) => !card.isDestroyed());
    return existing.length > 0 && !this._getCardsBinding() ? existing : this.getCards();
  }

  private _getCardsBinding(): ListBinding | undefined {
    return this.getBinding('cards') as ListBinding | undefined;
  }

  /** The tags that the user can pick from. */
  _spreadTagList(): void {
    const tags = this.getAllTags();
    this._feeder?.setTags(tags);
    for (const card of this._getAllCards()) {
      card.setAllTags(tags);
    }
  }

  /** Notes of the application come at any time, and the filter counts for them as well. */
  private _onBeforeCards(): void {
    const hasNew = this._getCardsBinding()
      ? this._getRecords()?.some((record) => record.isFiltered === undefined)
      : this._hasNewCards;
    if (hasNew && this.getFilterCriteria()) {
      this._filter();
    }
    this._spreadTagList();
  }

  _filter(): void {
    const binding = this._getCardsBinding();
    if (binding) {
      this._filterRecords(binding);
    } else {
      this._filterCards();
    }
    this._hasNewCards = false;
  }

  private _getRecords(): NoteRecord[] | undefined {
    const model = this.getModel();
    const records = model instanceof JSONModel ? model.getData()?.cards : undefined;
    return Array.isArray(records) ? records : undefined;
  }

  /** The application's records say themselves whether they are hidden. Those that it loads anew are not. */
  private _filterRecords(binding: ListBinding): void {
    const records = this._getRecords();
    if (!records) {
      return;
    }
    for (const record of records) {
      record.isFiltered = !noteFilter.shows(record, this.getFilterCriteria());
    }
    this.getModel()!.updateBindings();
    // notes may come from a store with the marks of a former filter
    const shows = (record: NoteRecord) =>
      !record.isFiltered || noteFilter.shows(record, this.getFilterCriteria());
    binding.filter(new Filter('', shows));
  }

  private _filterCards(): void {
    const all = this._getAllCards();
    this._setAllCards([...all]);
    for (const card of all) {
      card.setIsFiltered(!noteFilter.shows(card._getNote(), this.getFilterCriteria()));
    }
    this._arrange(all.filter((card) => !card.getIsFiltered()));
  }

  /** Shows just these cards, the newest first and those without a time last. */
  private _arrange(cards: NoteTakerCard[]): void {
    const sorted = [...cards].sort((a, b) => timeOf(b) - timeOf(a));
    const shown = this.getCards();
    if (sorted.length === shown.length && sorted.every((card, index) => card === shown[index])) {
      return;
    }
    this._isArranging = true;
    this.removeAllCards();
    for (const card of sorted) {
      this.addCard(card);
    }
    this._isArranging = false;
  }
}
export default NoteTaker;

function timeOf(card: NoteTakerCard): number {
  const date = dates.parseDate(card.getTimestamp());
  return dates.isDate(date) ? date.getTime() : 0;
}

/** The texts don't go through the constructor, which would take braces for bindings. */
function createCard(note: NewNote): NoteTakerCard {
  const card = new NoteTakerCard({ viewAllTrigger: note.viewAllTrigger });
  card.setHeader(note.title).setBody(note.body).setTimestamp(note.timestamp).setTags(note.tags);
  card.setThumbUp(note.thumbUp).setThumbDown(note.thumbDown).setUid(note.uid);
  return card.setAttachmentFilename(note.attachmentFilename).setAttachmentUrl(note.attachmentUrl);
}

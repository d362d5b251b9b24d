import type { Button } from '../../../../m/Button.ts';
import { Input } from '../../../../m/Input.ts';
import { TextArea } from '../../../../m/TextArea.ts';
import { HTML } from '../../../../ui/core/HTML.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import type { NoteTakerCard } from '../NoteTakerCard.ts';
import withTexts from '../util/withTexts.ts';
import changesOf from './changesOf.ts';
import noteMarkup from './noteMarkup.ts';
import { TagPicker } from './TagPicker.ts';
import { type Rating, ThumbPair } from './ThumbPair.ts';
import tagButton from './tagButton.ts';
import tagTexts from './tagTexts.ts';

export interface NoteTexts extends Rating {
  title: string;
  body: string;
  tags: string[];
}

export interface NoteContent extends NoteTexts {
  timestamp: Date;
}

const TEXTS = ['title', 'body', 'tags'];

/** The controls in which a note is edited, and what the user has made of it so far. */
export class NoteForm {
  readonly title: Input;
  readonly body: TextArea;
  readonly tagButton: Button;
  readonly tagList: HTML;
  readonly tagPicker: TagPicker;
  readonly thumbs: ThumbPair;
  private readonly card: NoteTakerCard;
  private rating: Rating = { thumbUp: false, thumbDown: false };
  private tags: string[] = [];
  /** As the card had it last, which may have lost its note since. All that differs is the user's. */
  private original: NoteTexts;

  /** Whether they differ in what somebody has written. */
  static differInText(note: NoteTexts, other: NoteTexts): boolean {
    const changes = changesOf(note, other);
    return TEXTS.some((name) => name in changes);
  }

  /** It begins with what was saved last as long as the card doesn't have that, as after a failure. */
  constructor(card: NoteTakerCard, note: NoteTexts) {
    this.card = card;
    this.original = card._getNote();
    // the fields hold what is typed at once: Escape must not take it back, but closes the window
    this.title = withTexts(
      new Input(card.getId('overlayCardTitle'), {
        liveChange: (event) => this.title.setValue(event.getParameter('value')),
      }),
      { placeholder: 'NOTETAKERFEEDER_PLACEHOLDER_HEADER' },
    );
    this.body = withTexts(
      new TextArea(card.getId('overlayBody'), {
        width: '100%',
        height: '100%',
        liveChange: (event) => this.body.setValue(event.getParameter('value')),
      }),
      { placeholder: 'NOTETAKERFEEDER_PLACEHOLDER_BODY' },
    );

    this.tagButton = tagButton.create(card.getId('tag-button'), () => this.toggleTagPicker());
    this.tagList = new HTML(card.getId('overlayTagPanel'));
    this.tagPicker = TagPicker.createFor(card)
      .attachCancel(() => this.toggleTagPicker())
      .attachApply((event) => {
        this.setTags(tagTexts.parse(event.getParameter('text')));
        this.toggleTagPicker();
      });
    this.tagPicker.addEventDelegate({ onkawescape: (event) => this.onEscape(event) });
    this.thumbs = new ThumbPair({
      getId: (direction) => card.getId(`overlay-thumb-${direction}-button`),
      textKey: 'NOTETAKERFEEDER_BUTTON',
      selectedClass: 'kawSuiteUiCommonsNoteTakerFeederButtonSelected',
      onRate: (rating) => {
        this.rating = rating;
      },
    });
    this.show(note);
  }

  isChanged(): boolean {
    return NoteForm.differInText(this.getNote(), this.original);
  }

  /** Others have changed the note. Where the user has not, the form follows: else a save would take that back. */
  follow(note: NoteTexts): void {
    this.show({ ...note, ...changesOf(this.getNote(), this.original) });
    this.original = note;
  }

  read(): NoteContent {
    return { ...this.getNote(), timestamp: new Date() };
  }

  private getNote(): NoteTexts {
    return { title: textOf(this.title), body: textOf(this.body), tags: this.tags, ...this.rating };
  }

  private show({ title, body, tags, thumbUp, thumbDown }: NoteTexts): void {
    this.title.setValue(title);
    this.body.setValue(body);
    this.setTags(tags);
    this.rating = { thumbUp, thumbDown };
    this.thumbs.show(this.rating);
  }

  private setTags(tags: string[]): void {
    this.tags = tags;
    this.tagList.setContent(noteMarkup.tags(this.card.getId('overlay-tag-list'), tags));
    tagButton.show(this.tagButton, tags);
  }

  private toggleTagPicker(): void {
    if (this.tagPicker.isOpen()) {
      this.tagPicker.close();
      this.body.focus();
    } else {
      this.tagPicker.open(this.card.getAllTags(), this.tags);
    }
  }

  /** Leaves the tags as they are, and the window open. */
  private onEscape(event: ControlEvent): void {
    if (this.tagPicker.isOpen()) {
      event.setMarked();
      this.toggleTagPicker();
    }
  }
}

export default NoteForm;

/** As it stands there, also with a word that is still being composed. */
function textOf(field: Input | TextArea): string {
  return field.getDomRef() ? field.getDOMValue() : field.getValue();
}

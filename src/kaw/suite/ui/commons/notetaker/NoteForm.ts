import type { Button } from '../../../../m/Button.ts';
import { Input } from '../../../../m/Input.ts';
import { TextArea } from '../../../../m/TextArea.ts';
import { HTML } from '../../../../ui/core/HTML.ts';
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import type { NoteTakerCard } from '../NoteTakerCard.ts';
import withTexts from '../util/withTexts.ts';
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

/** The controls in which a note is edited, and what the user has made of it so far. */
export class NoteForm {
  readonly title: Input;
  readonly body: TextArea;
  readonly tagButton: Button;
  readonly tagList: HTML;
  readonly tagPicker: TagPicker;
  readonly thumbs: ThumbPair;
  private readonly card: NoteTakerCard;
  private rating: Rating;
  private tags: string[] = [];
  /** As the form was opened. The card may have lost its note since. */
  private readonly original: string;

  constructor(card: NoteTakerCard, note: NoteTexts) {
    this.card = card;
    // the fields hold what is typed at once: Escape must not take it back, but closes the window
    this.title = withTexts(
      new Input(card.getId('overlayCardTitle'), {
        liveChange: (event) => this.title.setValue(event.getParameter('value')),
      }),
      { placeholder: 'NOTETAKERFEEDER_PLACEHOLDER_HEADER' },
    ).setValue(note.title);
    this.body = withTexts(
      new TextArea(card.getId('overlayBody'), {
        width: '100%',
        height: '100%',
        liveChange: (event) => this.body.setValue(event.getParameter('value')),
      }),
      { placeholder: 'NOTETAKERFEEDER_PLACEHOLDER_BODY' },
    ).setValue(note.body);

    this.tagButton = tagButton.create(card.getId('tag-button'), () => this.toggleTagPicker());
    this.tagList = new HTML(card.getId('overlayTagPanel'));
    this.tagPicker = TagPicker.createFor(card)
      .attachCancel(() => this.toggleTagPicker())
      .attachApply((event) => {
        this.setTags(tagTexts.parse(event.getParameter('text')));
        this.toggleTagPicker();
      });
    this.tagPicker.addEventDelegate({ onkawescape: (event) => this.onEscape(event) });
    this.setTags(note.tags);

    this.rating = { thumbUp: note.thumbUp, thumbDown: note.thumbDown };
    this.thumbs = new ThumbPair({
      getId: (direction) => card.getId(`overlay-thumb-${direction}-button`),
      textKey: 'NOTETAKERFEEDER_BUTTON',
      selectedClass: 'kawSuiteUiCommonsNoteTakerFeederButtonSelected',
      onRate: (rating) => {
        this.rating = rating;
      },
    });
    this.thumbs.show(this.rating);
    this.original = this.getTexts();
  }

  isChanged(): boolean {
    return this.getTexts() !== this.original;
  }

  read(): NoteContent {
    return {
      title: this.title.getDOMValue(),
      body: this.body.getValue(),
      timestamp: new Date(),
      tags: this.tags,
      ...this.rating,
    };
  }

  private getTexts(): string {
    return JSON.stringify([this.title.getValue(), this.body.getValue(), this.tags]);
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

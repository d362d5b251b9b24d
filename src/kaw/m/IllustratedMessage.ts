/*
 * Shows an illustration with title, description and further controls, and picks the picture's size
 * from a property or from the measured room. Before each rendering the set and type are worked out
 * first, since the picture and the default texts both depend on them; then the media and the
 * labels are applied. In the size Auto the box is measured after rendering and again on each
 * resize. When the illustration reports a missing picture, the message tries another type or a
 * larger size, and remembers the original request so that a later rendering does not undo this.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { type AccessibilityInfo, Control } from '../ui/core/Control.ts';
import { Lib } from '../ui/core/Lib.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import Geometry from '../ui/dom/Geometry.ts';
import type { FormattedText } from './FormattedText.ts';
import IllustratedMessageRenderer from './IllustratedMessageRenderer.ts';
import { Illustration } from './Illustration.ts';
import IllustrationPool from './IllustrationPool.ts';
import media, { type Media } from './illustration/media.ts';
import substituteOf from './illustration/substituteOf.ts';
import getText from './shared/getText.ts';
import { Text } from './Text.ts';
import { Title } from './Title.ts';

const { MEDIA } = media;

/** "kaw-illustration://" and a type, perhaps after a set and a "/". */
const ILLUSTRATION_URI = /^kaw-illustration:\/\/([^/?#]+)\/?([^?#]*)/;

/** A picture with a title and a description: for when there is nothing to show, or something failed. */
export class IllustratedMessage extends Control {
  static readonly MEDIA = MEDIA;
  static readonly BREAK_POINTS = media.BREAK_POINTS;
  static readonly BREAK_POINTS_HEIGHT = media.BREAK_POINTS_HEIGHT;

  static {
    declareClass(this, 'kaw.m.IllustratedMessage', {
      metadata: {
        library: 'kaw.m',
        properties: {
          title: { type: 'string', defaultValue: '' },
          description: { type: 'string', defaultValue: '' },
          /** An empty title or description is replaced by that of the illustration's type. */
          enableDefaultTitleAndDescription: { type: 'boolean', defaultValue: true },
          /** The description is markup, as that of a formatted text. */
          enableFormattedText: { type: 'boolean', defaultValue: false },
          /** In the size Auto, a small height makes the picture smaller too. */
          enableVerticalResponsiveness: { type: 'boolean', defaultValue: false },
          illustrationSize: { type: 'kaw.m.IllustratedMessageSize', defaultValue: 'Auto' },
          /** A set, "-" and a type. */
          illustrationType: { type: 'string', defaultValue: 'kawIllus-NoData' },
          /** An illustration URI, which counts instead. */
          src: { type: 'kaw.ui.core.URI', defaultValue: '' },
        },
        defaultAggregation: 'additionalContent',
        aggregations: {
          additionalContent: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'additionalContent',
          },
          _illustration: { type: 'kaw.m.Illustration', multiple: false, visibility: 'hidden' },
          _title: { type: 'kaw.m.Title', multiple: false, visibility: 'hidden' },
          _text: { type: 'kaw.m.Text', multiple: false, visibility: 'hidden' },
          _formattedText: { type: 'kaw.m.FormattedText', multiple: false, visibility: 'hidden' },
        },
        associations: {
          /** Labels of the illustration, instead of the title. */
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
      },
      renderer: IllustratedMessageRenderer,
    });
  }

  constructor(...args: Arguments<IllustratedMessage>) {
    super(...args);
  }

  declare _sIllustrationSet: string | undefined;
  /**
   * Derived from src or illustrationType, and part of the keys of the default texts.
   */
  declare _sIllustrationType: string | undefined;
  /** What the size or the room calls for. */
  declare _media: Media;
  /** What the illustration has: a larger one where that is missing. */
  declare _sLastKnownMedia: Media;
  /** Set, media and type as the illustration was given them, before any fallback. */
  declare _requested: string;
  declare _resizeId: string | undefined;

  override init(): void {
    // Gives the size Auto something to draw before the first measurement, which needs a rendered
    // element.
    this._media = MEDIA.SPOT;
  }

  override onBeforeRendering(): void {
    this._updateInternalIllustrationSetAndType();
    // A size that names no media keeps the current one, so a new rendering does not discard what
    // was measured.
    this._applyMedia(media.named(this.getIllustrationSize()) ?? this._media);
    this._updateIllustrationLabels();
  }

  override onAfterRendering(): void {
    // Each rendering registers anew, so the former registration has to go first or handlers would
    // pile up. It also ends the listening once the size is no longer Auto.
    ResizeHandler.deregister(this._resizeId);
    if (this.getIllustrationSize() === 'Auto') {
      this._updateDomSize();
      this._resizeId = ResizeHandler.register(this, () => this._updateDomSize());
    }
  }

  override getAccessibilityInfo(): AccessibilityInfo {
    const children = this.getAdditionalContent();
    // The information may be asked for before any rendering, and the default texts need the type.
    this._updateInternalIllustrationSetAndType();
    return {
      type: getText('ACC_CTR_ILLUSTRATED_MESSAGE'),
      description: `${this._getTitle().getText()}. ${this._getDescription().getAccessibilityInfo().description}`,
      focusable: children.length > 0,
      children,
    };
  }

  addIllustrationAriaLabelledBy(id: string): this {
    this.addAssociation('ariaLabelledBy', id, true);
    // Passes the change on to the illustration at once instead of waiting for the next rendering.
    return this._updateIllustrationLabels();
  }

  removeIllustrationAriaLabelledBy(id: string): this {
    this.removeAssociation('ariaLabelledBy', id, true);
    return this._updateIllustrationLabels();
  }

  // the picture

  _getIllustration(): Illustration {
    // Created on first use and then kept in the hidden aggregation, so later calls return the same
    // control.
    const illustration =
      this.getAggregation('_illustration') ?? new Illustration(this.getId('illustration'));
    this.setAggregation('_illustration', illustration, true);
    return illustration;
  }

  _updateInternalIllustrationSetAndType(): void {
    const src = this.getSrc();
    const [, host, path] = ILLUSTRATION_URI.exec(src) ?? [];
    if (!src) {
      [this._sIllustrationSet, this._sIllustrationType] = this.getIllustrationType().split('-');
    } else if (host) {
      [this._sIllustrationSet, this._sIllustrationType] = path ? [host, path] : ['kawIllus', host];
    } else {
      // Set and type stay as they were; illustrationType does not step in for an invalid src.
      Log.warning(
        'Invalid pattern. Use kaw-illustration://name syntax for the default illustration set. ' +
          'Use kaw-illustration://setname/name syntax for custom set, you also have to register it in the IllustrationPool.',
      );
    }
  }

  _updateDomSize(): void {
    const root = this.getDomRef();
    // Without an element in the document there is nothing to measure, and the media stays.
    if (root) {
      const { width, height } = Geometry.boxOf(root);
      this._updateMedia(width, height);
    }
  }

  _updateMedia(width: number, height: number): void {
    // The height is passed as 0 unless vertical responsiveness is on, so the measured height then
    // has no influence.
    const fitting = media.fitting({
      width,
      height: this.getEnableVerticalResponsiveness() ? height : 0,
    });
    if (fitting) {
      this._applyMedia(fitting);
    }
  }

  _applyMedia(value: Media): void {
    // The media value is itself the style class. Going from Spot to Dialog removes the class of
    // Spot and adds that of Dialog; if the media is unchanged, nothing is removed.
    this.removeStyleClass(value === this._media ? '' : this._media).addStyleClass(value);
    this._media = value;

    // there are no pictures smaller than dots
    const drawn = value === MEDIA.BASE ? MEDIA.DOT : value;
    // Base and Dot lead to the same key, so a change between them swaps the style class but leaves
    // the picture alone.
    const requested = [this._sIllustrationSet, drawn, this._sIllustrationType].join();
    // Compared with the last request, not with what the illustration has now: a fallback may have
    // changed its type or media, and setting them again would bring back the missing picture and
    // restart the search.
    if (requested !== this._requested) {
      const illustration = this._getIllustration();
      this._requested = requested;
      this._sLastKnownMedia = drawn;
      // Lets a symbol that was reported as missing before be reported again for the new request.
      illustration._missingSymbolId = undefined;
      illustration
        .setSet(this._sIllustrationSet)
        .setType(this._sIllustrationType)
        .setMedia(media.nameOf(drawn));
    }
  }

  /** A type that has no picture in any size borrows one; else a larger size is tried. */
  _handleMissingAsset(): void {
    const substitute = this._findSubstitute();
    // Starts from the media drawn last, not from the one the room calls for. If the larger picture
    // is missing too, the illustration reports again and the search goes one step further, until
    // there is no larger size.
    const larger = media.nextLarger(this._sLastKnownMedia);
    if (substitute) {
      this._getIllustration().setType(substitute);
    } else if (larger) {
      Log.warning(
        `${this._sLastKnownMedia} is unavailable, retrying with larger size...`,
        String(this),
      );
      this._sLastKnownMedia = larger;
      this._getIllustration().setMedia(media.nameOf(larger));
    } else {
      Log.warning('No larger fallback asset available, no SVG will be displayed.', String(this));
    }
  }

  _findSubstitute(): string | undefined {
    const illustration = this._getIllustration();
    const [set, type] = [illustration.getSet() ?? '', illustration.getType() ?? ''];
    const drawn = IllustrationPool.getIllustrationSetMetadata(set)?.aSymbols;
    // Without a list of symbols it is unknown whether the type exists, so no substitute is given
    // and the caller goes on to a larger size.
    return drawn && !drawn.includes(type) ? substituteOf(set, type) : undefined;
  }

  _updateIllustrationLabels(): this {
    const illustration = this._getIllustration();
    const own = this.getAriaLabelledBy();
    // Own labels win. Otherwise the title is the label, but only if it has a text, counting the
    // default one.
    const ids = own.length > 0 || !this._getTitle().getText() ? own : [this._getTitle().getId()];
    // Leaves the illustration untouched when the labels are the same, as this runs before every
    // rendering.
    if (ids.join() !== illustration.getAriaLabelledBy().join()) {
      illustration.removeAllAriaLabelledBy();
      for (const id of ids) {
        illustration.addAriaLabelledBy(id);
      }
    }
    return this;
  }

  // the texts

  _getTitle(): Title {
    const title = this.getAggregation('_title') ?? new Title({ wrapping: true });
    this.setAggregation('_title', title, true);
    // The text is set at each call, so the control follows a changed title or type without further
    // bookkeeping.
    return title.setText(this.getTitle() || this._getDefaultText('TITLE'));
  }

  _getDescription(): Text | FormattedText {
    return this.getEnableFormattedText() ? this._getFormattedText() : this._getText();
  }

  _getText(): Text {
    const text = this.getAggregation('_text') ?? new Text({ textAlign: 'Center' });
    this.setAggregation('_text', text, true);
    return text.setText(this._getDescriptionText());
  }

  _getFormattedText(): FormattedText {
    // The class is imported above as a type only; it is loaded here when formatted text is first
    // needed.
    const text =
      this.getAggregation('_formattedText') ??
      new (kaw.ui.requireSync('kaw/m/FormattedText'))({ textAlign: 'Center' });
    this.setAggregation('_formattedText', text, true);
    return text.setHtmlText(this._getDescriptionText());
  }

  _getDescriptionText(): string {
    return this.getDescription() || this._getDefaultText('DESCRIPTION');
  }

  /** Empty where default texts are off, or the type has none. */
  _getDefaultText(kind: 'TITLE' | 'DESCRIPTION'): string {
    // The type NoData gives the key ILLUSTRATED_MESSAGE_TITLE_NODATA for the title.
    const key = `ILLUSTRATED_MESSAGE_${kind}_${this._sIllustrationType?.toUpperCase()}`;
    const isOn = this.getEnableDefaultTitleAndDescription();
    return (isOn && Lib.getResourceBundleFor('kaw.m').getText(key, undefined, true)) || '';
  }
}

export default IllustratedMessage;

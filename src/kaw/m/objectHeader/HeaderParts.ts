/*
 * Keeps the controls behind an object header's title, arrow, intro, icon and number in step with
 * its properties. The title text and its arrow exist from the start, while intro, image and number
 * come and go with what the header has. update() reuses a control as long as its kind still fits
 * and replaces it otherwise, and the layouts then render what they find here or in the header's
 * aggregation.
 */
import { Icon } from '../../ui/core/Icon.ts';
import type { Image } from '../Image.ts';
import ImageHelper from '../ImageHelper.ts';
import { Link } from '../Link.ts';
import type { ObjectHeader } from '../ObjectHeader.ts';
import { ObjectNumber } from '../ObjectNumber.ts';
import getText from '../shared/getText.ts';
import { Text } from '../Text.ts';

const MAX_LINES = 3;

/** The controls that show an object header's properties. They outlast a rendering, and so does the focus. */
export class HeaderParts {
  readonly titleText: Text;
  readonly titleArrow: Icon;
  intro: Link | Text | undefined;
  image: Icon | Image | undefined;
  private readonly header: ObjectHeader;

  constructor(header: ObjectHeader) {
    this.header = header;
    this.titleText = new Text(header.getId('titleText'), { maxLines: MAX_LINES });
    this.titleText.setParent(header, null, true);
    this.titleArrow = new Icon(header.getId('titleArrow'), {
      src: 'kaw-icon://slim-arrow-down',
      // The element is looked up at the time of the press, when the field has long been assigned
      // and the arrow may have been rendered anew.
      press: () => header.fireTitleSelectorPress({ domRef: this.titleArrow.getDomRef() }),
    });
    this.titleArrow.setParent(header, null, true);
  }

  /** Before each rendering. */
  update(): void {
    const { header } = this;
    this.titleText.setText(header.getTitle()).setTextDirection(header.getTitleTextDirection());
    this.titleArrow
      .setVisible(header.getShowTitleSelector())
      .setTooltip(getText('OH_TITLE_SELECTOR'));
    this.updateIntro();
    this.updateImage();
    this.updateNumbers();
  }

  destroy(): void {
    // The number is not in this list, since it lives in the header's own '_objectNumber'
    // aggregation.
    for (const control of [this.titleText, this.titleArrow, this.intro, this.image]) {
      control?.destroy();
    }
  }

  private updateIntro(): void {
    const { header } = this;
    // An active intro is a Link and an inactive one a Text, so a switch needs another control.
    // Both take the same id, which is why the old one is destroyed before its successor is
    // created.
    if (!header.getIntro() || header.getIntroActive() !== this.intro instanceof Link) {
      this.intro?.destroy();
      this.intro = undefined;
    }
    if (!header.getIntro()) {
      return;
    }
    // An intro that survived the check above is kept, and with it the focus it may have.
    this.intro ??= this.createIntro().setParent(header, null, true);
    this.intro.setText(header.getIntro()).setTextDirection(header.getIntroTextDirection());
    if (this.intro instanceof Link) {
      this.intro.setHref(header.getIntroHref()).setTarget(header.getIntroTarget());
    }
  }

  private createIntro(): Link | Text {
    const { header } = this;
    const id = header.getId('intro');
    return header.getIntroActive()
      ? new Link(id, { press: () => header.fireIntroPress({ domRef: header.getDomRef('intro') }) })
      : new Text(id, { maxLines: MAX_LINES });
  }

  /** An image takes presses, and the focus, by having a listener. */
  private updateImage(): void {
    const { header } = this;
    const isActive = header.getIconActive();
    // Without an image the right side is undefined, which differs from true and false alike;
    // destroying is then a no-op. With one, a change of iconActive forces a new control, because
    // the listener is attached only to new ones.
    if (!header._hasIcon() || isActive !== this.image?.hasListeners('press')) {
      this.image?.destroy();
      this.image = undefined;
    }
    if (!header._hasIcon()) {
      return;
    }
    const alt = header.getIconAlt();
    const settings = {
      src: header.getIcon(),
      alt,
      decorative: !alt && !isActive,
      useIconTooltip: false,
    };
    const image = ImageHelper.getImageControl(header.getId('img'), this.image, header, settings);
    // If the helper gives back the same control, it has its listener already, and a second one
    // would fire iconPress twice for a single press.
    if (isActive && image !== this.image) {
      image.attachEvent('press', () => header.fireIconPress({ domRef: image.getDomRef() }));
    }
    this.image = image;
  }

  private updateNumbers(): void {
    const { header } = this;
    const direction = header.getNumberTextDirection();
    // This stands before the early return, so the additional numbers follow the direction even
    // when the header has no number of its own.
    for (const number of header.getAdditionalNumbers()) {
      number.setTextDirection(direction);
    }
    if (!header.getNumber()) {
      header.destroyAggregation('_objectNumber', true);
      return;
    }
    // The number from the last rendering is used again if there is one, and then receives all
    // current values.
    const number =
      header.getAggregation('_objectNumber') ?? new ObjectNumber(header.getId('number'));
    header.setAggregation('_objectNumber', number, true);
    number.setNumber(header.getNumber()).setUnit(header.getNumberUnit());
    number.setState(header.getNumberState()).setTextDirection(direction);
  }
}

export default HeaderParts;

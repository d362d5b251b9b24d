/** An illustrated message that stands in place of a card's content: an error, or no data. */
import '../library.ts';
import type { Button } from '../../../m/Button.ts';
import type { IllustratedMessage } from '../../../m/IllustratedMessage.ts';
import mobile from '../../../m/library.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import Supportability from '../../core/Supportability.ts';
import Geometry from '../../dom/Geometry.ts';
import type { HostResponse } from '../Host.ts';
import type { CardBlockingMessageType } from '../library.ts';
import type { StaticConfiguration } from '../manifest.ts';
import cardLog from '../util/cardLog.ts';
import cardText from '../util/cardText.ts';
import type { Card } from '../widgets/Card.ts';
import BlockingMessageRenderer from './BlockingMessageRenderer.ts';

type IllustrationSize = keyof typeof mobile.IllustratedMessageSize;

/**
 * What `_createButtons` makes a button from; a member that is left out is passed on as undefined.
 */
export interface ButtonDescription {
  text?: string;
  icon?: string;
  tooltip?: string;
  buttonType?: keyof typeof mobile.ButtonType;
  press?: () => void;
}

/** The texts are shown as they are: braces in them are no bindings. */
export interface BlockingMessageSettings {
  /**
   * "Error" if left out.
   */
  type?: CardBlockingMessageType | undefined;
  /**
   * If left out or empty, it follows from the type: the one for no data, or the error screen.
   */
  illustrationType?: string | undefined;
  illustrationSize?: IllustrationSize | undefined;
  title?: string | undefined;
  description?: string | undefined;
  httpResponse?: HostResponse | undefined;
  /**
   * Kept with any message, but `create` adds the button that opens them only in debug mode.
   */
  details?: string | undefined;
  additionalContent?: ButtonDescription[] | undefined;
  /** Relative to the card, or absolute. */
  imageSrc?: string | undefined;
}

/** What a card tells of the message that it shows. */
export interface BlockingMessageDescription {
  /**
   * `describe` fills the required members from the properties and leaves out the two optional
   * ones.
   */
  type: CardBlockingMessageType;
  illustrationType: string;
  illustrationSize: IllustrationSize;
  title: string;
  description: string;
  imageSrc: string;
  httpResponse?: HostResponse | null;
  additionalContent?: Control[];
}

/**
 * Marks the drawn picture, so that the next drawing can find it and remove it.
 */
const CUSTOM_IMAGE = 'kawUiIntCardCustomImage';

/**
 * The properties hold what is to be shown, and each rendering copies illustration and texts to the
 * inner illustrated message. Additional content doesn't wait for that: it is forwarded to the
 * inner message at once.
 */
export class BlockingMessage extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.controls.BlockingMessage', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          type: { type: 'kaw.ui.integration.CardBlockingMessageType', defaultValue: 'Error' },
          illustrationType: { type: 'string', defaultValue: '' },
          illustrationSize: { type: 'kaw.m.IllustratedMessageSize', defaultValue: 'Auto' },
          title: { type: 'string', defaultValue: '' },
          description: { type: 'string', defaultValue: '' },
          httpResponse: { type: 'object', defaultValue: null },
          /** For those who look for the cause. */
          details: { type: 'string', defaultValue: '' },
          /** Drawn over the illustration. */
          imageSrc: { type: 'kaw.ui.core.URI', defaultValue: '' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
        },
        aggregations: {
          additionalContent: {
            type: 'kaw.ui.core.Control',
            singularName: 'additionalContent',
            forwarding: { getter: '_getIllustratedMessage', aggregation: 'additionalContent' },
          },
          _illustratedMessage: {
            type: 'kaw.m.IllustratedMessage',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: BlockingMessageRenderer,
    });
  }

  constructor(...args: Arguments<BlockingMessage>) {
    super(...args);
  }

  /** A message that takes the room of the card's content. */
  static create(settings: BlockingMessageSettings, card: Card): BlockingMessage {
    const { type = 'Error', details, imageSrc } = settings;
    const { ErrorScreen, NoData } = mobile.IllustratedMessageType;
    // what is held for a placeholder can be higher than the window
    const isHeld = card.getBaseContent()?._measuredMinHeight;
    // Zero stands for no known height, as does content that isn't in the DOM. The message then
    // takes 100%, while content 320 pixels high gives "320px".
    const contentHeight = isHeld ? 0 : card.getCardContent()?.getDomRef()?.offsetHeight;

    // The texts go through setters because the constructor would read a string such as "{name}" as
    // a binding. Type, height and buttons don't come with such texts, so they can be settings.
    const message = new BlockingMessage({
      type,
      height: contentHeight ? `${contentHeight}px` : '100%',
      additionalContent: BlockingMessage._createButtons(settings.additionalContent),
    })
      .setIllustrationType(settings.illustrationType || (type === 'NoData' ? NoData : ErrorScreen))
      .setIllustrationSize(settings.illustrationSize)
      .setTitle(settings.title)
      .setDescription(settings.description)
      .setHttpResponse(settings.httpResponse)
      .setDetails(details)
      .setImageSrc(imageSrc && card.getRuntimeUrl(imageSrc));

    // The button comes after those of the settings, since they have been added by the constructor.
    // The same details also go to the log.
    if (details && Supportability.isDebugModeEnabled()) {
      message.addAdditionalContent(BlockingMessage._createDetailsButton(details));
      cardLog.error(details);
    }
    return message;
  }

  /**
   * Without descriptions the result is an empty list. Text and tooltip are set apart from the
   * other settings, again to keep braces in them as they are.
   */
  static _createButtons(descriptions: ButtonDescription[] = []): Button[] {
    return descriptions.map(({ text, icon, tooltip, buttonType, press }) => {
      const ButtonClass = kaw.ui.requireSync('kaw/m/Button');
      const button = new ButtonClass({ icon, type: buttonType, press });
      return button.setText(text).setTooltip(tooltip);
    });
  }

  /**
   * One description gives one button, so the first entry is there. The module of the dialog is
   * asked for at the press, not when the message is created.
   */
  static _createDetailsButton(details: string): Button {
    const press = () =>
      kaw.ui.requireSync('kaw/ui/integration/controls/openDetailsDialog')(details);
    return BlockingMessage._createButtons([{ text: cardText('CARD_BUTTON_SHOW_MORE'), press }])[0];
  }

  describe(): BlockingMessageDescription {
    return {
      type: this.getType(),
      illustrationType: this.getIllustrationType(),
      illustrationSize: this.getIllustrationSize(),
      title: this.getTitle(),
      description: this.getDescription(),
      imageSrc: this.getImageSrc(),
    };
  }

  /**
   * Gives the message in the form of a manifest. Illustration and title are there even when empty;
   * description, picture and details only when they hold something. An "Error" with the title
   * "Failed" and no description gives `type` "error" and that title, without a `description` key.
   */
  getStaticConfiguration(): StaticConfiguration {
    // `shown` keeps what is left after the three are taken out: `illustrationType`,
    // `illustrationSize` and `title`.
    const { type, description, imageSrc, ...shown } = this.describe();
    const details = this.getDetails();
    return {
      type: type === 'NoData' ? 'noData' : 'error',
      ...shown,
      ...(description && { description }),
      ...(imageSrc && { imageSrc }),
      ...(details && { details }),
    };
  }

  /**
   * A property that is changed later reaches the inner message here, at the next rendering. The
   * call also creates that message if there is none yet.
   */
  override onBeforeRendering(): void {
    this._getIllustratedMessage()
      .setIllustrationType(this.getIllustrationType())
      .setIllustrationSize(this.getIllustrationSize())
      .setTitle(this.getTitle())
      .setDescription(this.getDescription());
  }

  /**
   * Also the getter of the forwarded aggregation, so buttons given to the constructor can bring
   * the inner message into being long before it is rendered.
   */
  _getIllustratedMessage(): IllustratedMessage {
    let message = this.getAggregation('_illustratedMessage');
    if (!message) {
      const MessageClass = kaw.ui.requireSync('kaw/m/IllustratedMessage');
      message = new MessageClass({
        enableDefaultTitleAndDescription: false,
        enableVerticalResponsiveness: true,
      });
      // The picture is not part of what the inner message renders, so it has to be put in again
      // after each of its renderings.
      message.addEventDelegate({ onAfterRendering: () => this._drawCustomImage() });
      this.setAggregation('_illustratedMessage', message);
    }
    return message;
  }

  /** At the size of the illustration, where that is known. */
  _drawCustomImage(): void {
    // Without a picture the DOM isn't searched at all. The inner message may also have no DOM yet,
    // or lack the main content, and then nothing is drawn.
    const source = this.getImageSrc();
    const root = source ? this._getIllustratedMessage().getDomRef() : null;
    const main = root?.querySelector('.kawMIllustratedMessageMainContent');
    if (!main) {
      return;
    }
    const illustration = main.querySelector('svg');
    // Stays null where the illustration has no `svg`; the picture then gets no size of its own
    // here.
    const size = illustration && Geometry.boxOf(illustration);

    const image = document.createElement('div');
    image.className = CUSTOM_IMAGE;
    // A quote, a backslash or a line break would end or change the quoted CSS string, so just
    // these are escaped: `a"b.png` becomes `a%22b.png`. The rest of the address stays as it is.
    image.style.backgroundImage = `url("${source.replace(/["\\\n\r\f]/g, encodeURIComponent)}")`;
    // Both sides have to be known and above zero, or an illustration without a layout would shrink
    // the picture to nothing.
    if (size?.width && size.height) {
      image.style.width = `${size.width}px`;
      image.style.height = `${size.height}px`;
    }
    // A drawing can follow another on the same DOM, so the former picture goes first and one at
    // most remains.
    main.querySelector(`.${CUSTOM_IMAGE}`)?.remove();
    main.append(image);
  }
}

export default BlockingMessage;

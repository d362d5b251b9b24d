/** The message strip at the top of a content. There is one at a time. */

import type { FlexBox } from '../../../../m/FlexBox.ts';
import type { MessageStrip } from '../../../../m/MessageStrip.ts';
import type { PropertyBindingInfo } from '../../../base/bindingRecords.ts';
import type { CardMessageType } from '../../library.ts';
import BindingHelper from '../../util/BindingHelper.ts';
import cardText from '../../util/cardText.ts';
import dataText from '../../util/dataText.ts';
import type { Card } from '../../widgets/Card.ts';
import type { BaseContent } from '../BaseContent.ts';

export interface ShownMessage {
  text: string;
  type: CardMessageType;
  autoClose: boolean;
}

const LOADING_CLASS = 'kawFCardBaseContentHasMessageLoading';
const ANIMATION_ENDS = ['animationend', 'animationcancel'] as const;

/** In milliseconds. */
const MIN_DISPLAY_TIME = 3000;
const TIME_PER_WORD = 250;
const CLOSING_TIME = 400;

export class ContentMessage {
  private readonly content: BaseContent;
  private shown: { strip: MessageStrip; type: CardMessageType; autoClose: boolean } | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isCut = false;

  constructor(content: BaseContent) {
    this.content = content;
  }

  /** A toast closes itself unless told otherwise; a loading message never does. */
  show(text: string, type: CardMessageType, autoClose = type === 'Toast'): void {
    const { content } = this;
    this.endShown();

    const strip = this.createStrip(text, type);
    this.shown = { strip, type, autoClose: autoClose && type !== 'Loading' };
    this.getContainer().addItem(strip);
    if (type === 'Loading') {
      content.addStyleClass(LOADING_CLASS).setBusyIndicatorDelay(0).setBusy(true);
    }
    if (this.shown.autoClose) {
      this.closeLater(strip, text);
    }

    const hasFocus = content.getDomRef()?.contains(document.activeElement);
    kaw.ui
      .requireSync('kaw/ui/core/InvisibleMessage')
      .getInstance()
      .announce(strip.getText(), hasFocus ? 'Assertive' : 'Polite');
  }

  /** Nothing of it stays before the content. */
  hide(): void {
    this.endShown();
    this.content.destroyAggregation('_messageContainer');
  }

  /**
   * Says that the data has more entries than the card or a filter takes, until there is data that is shown in full.
   * Once is enough: who has closed that message, or reads a later one, must keep what is there.
   */
  tellOfCut(): void {
    const card = this.content.getCardInstance();
    const text = cardText('CARD_LIST_CUT', [card.getModelSizeLimit()]);
    const isCut = this.content.isCut() || card.getFilters().some((filter) => filter.isCut());
    if (isCut && !this.isCut) {
      this.show(text, 'Warning');
    } else if (!isCut && this.describe()?.text === text) {
      this.hide();
    }
    this.isCut = isCut;
  }

  private endShown(): void {
    clearTimeout(this.timer);
    if (this.shown?.type === 'Loading') {
      this.content.removeStyleClass(LOADING_CLASS).setBusy(false);
    }
    this.shown?.strip.destroy();
    this.shown = undefined;
  }

  describe(): ShownMessage | undefined {
    if (!this.shown) {
      return undefined;
    }
    const { strip, type, autoClose } = this.shown;
    return { text: strip.getText(), type, autoClose };
  }

  private getContainer(): FlexBox {
    let container = this.content.getAggregation('_messageContainer');
    if (!container) {
      const Box = kaw.ui.requireSync('kaw/m/FlexBox');
      container = new Box({ renderType: 'Bare', alignItems: 'Center' });
      container.addStyleClass('kawFCardContentMessageContainer');
      this.content.setAggregation('_messageContainer', container);
    }
    return container;
  }

  private createStrip(text: string, type: CardMessageType): MessageStrip {
    const card = this.content.getCardInstance();
    const Strip = kaw.ui.requireSync('kaw/m/MessageStrip');
    const strip = new Strip({
      type: type === 'Loading' || type === 'Toast' || type === 'None' ? 'Information' : type,
      showCloseButton: true,
      showIcon: type !== 'Loading',
      close: () => {
        this.content._unsentForms.onMessageClosed();
        this.content.hideMessage();
        card.scheduleFireStateChanged();
      },
    });

    const binding = toBinding(text, card);
    if (binding) {
      strip.bindProperty('text', binding);
    } else {
      strip.setText(dataText.unescape(text));
    }
    markFinishedAnimations(strip);
    return strip.addStyleClass(`kawFCardContentMessage kawFCardContentMessage${type}`);
  }

  private closeLater(strip: MessageStrip, text: string): void {
    const words = text ? text.split(' ').length : 0;
    this.timer = setTimeout(
      () => {
        strip.addStyleClass('kawFCardContentMessageClosing');
        this.timer = setTimeout(() => strip.close(), CLOSING_TIME);
      },
      Math.max(MIN_DISPLAY_TIME, words * TIME_PER_WORD),
    );
  }
}

export default ContentMessage;

/**
 * Servers write braces into their messages too. They count as a binding only where each path is
 * absolute or names a model of the card, as in "{/count}" or "{i18n>SAVED}". Who quotes data in a
 * message escapes it as in a manifest.
 */
function toBinding(text: string, card: Card): PropertyBindingInfo | undefined {
  if (!/\{(\/|[\w.-]+>)/.test(text)) {
    return undefined;
  }
  const parsed = BindingHelper.read(text, card.getBindingNamespaces());
  if (!BindingHelper.isBindingInfo(parsed)) {
    return undefined;
  }
  const isMeant = (parsed.parts ?? [parsed]).every(({ path = '', model }) => {
    const modelName = model ?? /^([^/>]+)>/.exec(path)?.[1];
    return !path.includes('{') && (modelName ? !!card.getModel(modelName) : path.startsWith('/'));
  });
  return isMeant ? parsed : undefined;
}

/** The theme keeps the last frame of an animation by a class, which outlives a new rendering. */
function markFinishedAnimations(strip: MessageStrip): void {
  const mark = (event: AnimationEvent) => strip.addStyleClass(`${event.animationName}Finished`);
  strip.addEventDelegate({
    onBeforeRendering() {
      for (const type of ANIMATION_ENDS) {
        strip.getDomRef()?.removeEventListener(type, mark);
      }
    },
    onAfterRendering() {
      for (const type of ANIMATION_ENDS) {
        strip.getDomRef()?.addEventListener(type, mark);
      }
    },
  });
}

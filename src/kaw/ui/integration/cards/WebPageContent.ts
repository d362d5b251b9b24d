import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { BlockingMessage } from '../controls/BlockingMessage.ts';
import type { Bindable, ContentSection, StaticConfiguration } from '../manifest.ts';
import applyManifestValues from '../util/applyManifestValues.ts';
import cardText from '../util/cardText.ts';
import { BaseContent } from './BaseContent.ts';
import WebPageContentRenderer from './WebPageContentRenderer.ts';

export interface WebPageSection extends ContentSection {
  /** The page, an https address or one relative to the manifest. */
  src?: Bindable<string>;
  /** What the page may do, as the attribute of a frame has it. */
  sandbox?: Bindable<string>;
  /** Lets the page do all that pages can. False by default. */
  omitSandbox?: Bindable<boolean>;
  /** Which devices the page may use, as the attribute of a frame has it. */
  allow?: Bindable<string>;
  /** False by default. */
  allowFullscreen?: Bindable<boolean>;
  /** As "20rem". "150px" by default. */
  minHeight?: Bindable<string>;
}

const HTTPS = /^https:\/\/[^/\\]/i;
/** Also behind the one leading slash that a path of the card may have. */
const SCHEME_OR_HOST = /^(\/?[^/?#]*:|\/?\\|\/\/)/;

/** The content of web page cards: one page in a frame. Its source is an https URL, or one relative to the card. */
export class WebPageContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.WebPageContent', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          src: { type: 'string', defaultValue: '' },
          /** By default, the page has no rights of its origin. */
          sandbox: { type: 'string', defaultValue: 'allow-scripts allow-forms' },
          omitSandbox: { type: 'boolean', defaultValue: false },
          allow: { type: 'string', defaultValue: '' },
          allowFullscreen: { type: 'boolean', defaultValue: false },
        },
      },
      renderer: WebPageContentRenderer,
    });
  }

  declare _configuration: WebPageSection;
  /** The message that a source was refused, as opposed to those of failed requests. */
  declare _refusal: BlockingMessage | null | undefined;

  constructor(...args: Arguments<WebPageContent>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this.attachReady(() => this._checkSource());
  }

  override _needsDocument(): boolean {
    return false;
  }

  override applyConfiguration(): void {
    const { src, sandbox, omitSandbox, allow, allowFullscreen } = this.getParsedConfiguration();
    applyManifestValues(this, { src, sandbox, omitSandbox, allow, allowFullscreen });
    super.applyConfiguration();
  }

  setSrc(src: string | null | undefined): this {
    this.setProperty('src', src);
    this._checkSource();
    return this;
  }

  override onDataChanged(): void {
    this._checkSource();
  }

  override getStaticConfiguration(): StaticConfiguration {
    return {
      src: this._getUrl(),
      minHeight: WebPageContentRenderer.getMinHeight(this.getParsedConfiguration(), this),
      ...(this.getOmitSandbox() ? { omitSandbox: true } : { sandbox: this.getSandbox() }),
      ...(this.getAllow() && { allow: this.getAllow() }),
      allowFullscreen: this.getAllowFullscreen(),
    };
  }

  /** What the frame may load; nothing for a source that is refused. */
  _getUrl(): string | undefined {
    const src = this.getSrc().trim();
    // whoever loads a URL skips the blanks and control characters in it
    const bare = src.replace(/[\p{Cc}\s]/gu, '');
    if (HTTPS.test(src)) {
      // data can spell a URL that the host takes for another
      const real = this.getCardInstance().getHostInstance()?.getRealUrl?.(src) ?? src;
      return HTTPS.test(real) ? src : undefined;
    }
    return bare && !SCHEME_OR_HOST.test(bare)
      ? (this.getCardInstance().getRuntimeUrl(src) ?? undefined)
      : undefined;
  }

  /** Until the content is ready, the source may still come with its data. */
  _checkSource(): void {
    const shown = this.getAggregation('_blockingMessage');
    if (!this.isReady() || this._bIsBeingDestroyed || (shown && shown !== this._refusal)) {
      return;
    }
    if (this._getUrl()) {
      this.hideBlockingMessage();
    } else if (!shown) {
      this.showBlockingMessage({
        type: 'Error',
        illustrationType: 'kawIllus-ErrorScreen',
        title: cardText('CARD_ERROR_CONFIGURATION_TITLE'),
        description: cardText('CARD_WEB_PAGE_SOURCE_ERROR'),
      });
      this._refusal = this.getAggregation('_blockingMessage');
    }
  }
}

export default WebPageContent;

import Log from '../../../base/Log.ts';
import URLListValidator from '../../../base/security/URLListValidator.ts';
import { Timers } from '../../../base/util/Timers.ts';
import toCssUrl from '../../../m/imageUtils/toCssUrl.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { Model } from '../../../ui/model/Model.ts';
import type { FeedItem } from './FeedItem.ts';
import FeedTileRenderer from './FeedTileRenderer.ts';
import { PaneSlide } from './feeds/PaneSlide.ts';
import './library.ts';
import FeedItemUtils from './util/FeedItemUtils.ts';

/** After a slide, until the pane that went out is filled again, in milliseconds. */
const REFILL_DELAY = 100;

/** Shows one article at a time, and after a while the next one slides in, round and round. */
export class FeedTile extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.FeedTile', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          /** For how many seconds an article stays. */
          displayDuration: { type: 'int', defaultValue: 5 },
          /** Without them, all articles have default images. */
          displayArticleImage: { type: 'boolean', defaultValue: true },
          /** For articles without an image, in turn. */
          defaultImages: { type: 'kaw.ui.core.URI[]', defaultValue: [] },
        },
        defaultAggregation: 'items',
        aggregations: {
          items: {
            type: 'kaw.suite.ui.commons.FeedItem',
            multiple: true,
            singularName: 'item',
            bindable: true,
          },
        },
        events: {
          /** The item is the article that is in view. */
          press: { parameters: { item: 'kaw.suite.ui.commons.FeedItem' } },
        },
      },
      renderer: FeedTileRenderer,
    });
  }

  declare _currentItemIndex: number;
  /** Of the one that was handed out last; -1 before that. */
  declare _defaultImageIndex: number;
  declare _timeoutId: ReturnType<typeof setTimeout> | undefined;
  declare _stagedModel: Model | null;
  declare _slide: PaneSlide;
  declare _timers: Timers;

  constructor(...args: Arguments<FeedTile>) {
    super(...args);
  }

  override init(): void {
    this._currentItemIndex = 0;
    this._defaultImageIndex = -1;
    this._stagedModel = null;
    this._slide = new PaneSlide();
    this._timers = new Timers();
  }

  override exit(): void {
    this._stop();
  }

  /** Takes another model when the article in view has had its time. */
  stageModel(model: Model): this {
    if (this.getItems().length > 1 && this.getDomRef()) {
      this._stagedModel = model;
      return this;
    }
    return this.setModel(model);
  }

  /** Refused addresses are left out. If none is left, the former images stay. */
  setDefaultImages(urls: string[] | null | undefined): this {
    if (!urls?.length) {
      return this;
    }
    const allowed = urls.filter((url) => {
      const isAllowed = URLListValidator.validate(url);
      if (!isAllowed) {
        Log.error(`Invalid Url:'${url}`);
      }
      return isAllowed;
    });
    if (allowed.length === 0) {
      Log.error('Default Images are not set because supplied Urls are invalid');
      return this;
    }
    return this.setProperty('defaultImages', allowed);
  }

  /** The first is a random one, so that tiles beside each other differ. */
  getDefaultImage(): string {
    const images: string[] = this.getDefaultImages();
    if (images.length === 0) {
      return '';
    }
    this._defaultImageIndex =
      this._defaultImageIndex < 0
        ? Math.floor(Math.random() * images.length)
        : (this._defaultImageIndex + 1) % images.length;
    return images[this._defaultImageIndex];
  }

  getNextItem(): FeedItem | undefined {
    const items = this.getItems();
    return items[(this._currentItemIndex + 1) % items.length];
  }

  override onBeforeRendering(): void {
    this._stop();
    this._keepIndexInRange();
  }

  override onAfterRendering(): void {
    this._scheduleCycle();
  }

  override ontap(): void {
    this.firePress({ item: this._getCurrentItem() });
  }

  override onkawselect(): void {
    this.ontap();
  }

  // the slide show

  /** Goes on to the next article, or to the model that waits. */
  cycle(): void {
    const [incoming, outgoing] = [
      this.getDomRef('next-feedTileImage'),
      this.getDomRef('feedTileImage'),
    ];
    if (this._stagedModel) {
      this._takeStagedModel(this._stagedModel);
    } else if (incoming && outgoing && this.getItems().length > 1) {
      this._currentItemIndex = (this._currentItemIndex + 1) % this.getItems().length;
      this._slide.start(incoming, outgoing, () => {
        incoming.after(outgoing);
        this.flipIds(incoming, outgoing);
        this._timers.start(() => this.setNextItemValues(), REFILL_DELAY);
        this._scheduleCycle();
      });
    }
  }

  /** The pane in view always has the plain ids, and the waiting one those with "next". */
  flipIds(incoming: HTMLElement, outgoing: HTMLElement): void {
    const [plain, next] = [this.getId('feedTile'), this.getId('next-feedTile')];
    const rename = (pane: HTMLElement, before: string, after: string) => {
      for (const element of [pane, ...pane.querySelectorAll('[id]')]) {
        element.id = element.id.replace(before, after);
      }
    };
    rename(outgoing, plain, next);
    rename(incoming, next, plain);
  }

  setNextItemValues(): void {
    const item = this.getNextItem();
    const pane = this.getDomRef('next-feedTileImage');
    if (item && pane) {
      pane.style.backgroundImage = this._getBackground(item);
      for (const [part, text] of Object.entries(this._getTexts(item))) {
        this.getDomRef(`next-feedTile${part}`)!.textContent = text;
      }
    }
  }

  _getCurrentItem(): FeedItem | undefined {
    return this.getItems()[this._currentItemIndex];
  }

  _getBackground(item: FeedItem): string {
    const own = this.getDisplayArticleImage() && item.getImage();
    return toCssUrl(own || this.getDefaultImage());
  }

  /** By the parts of a pane. */
  _getTexts(item: FeedItem): Record<'Title' | 'Source' | 'Age', string> {
    return {
      Title: item.getTitle() ?? '',
      Source: item.getSource() ?? '',
      Age: FeedItemUtils.calculateFeedItemAge(item.getPublicationDate()),
    };
  }

  private _scheduleCycle(): void {
    clearTimeout(this._timeoutId);
    if (this.getItems().length > 1) {
      this._timeoutId = setTimeout(() => this.cycle(), this.getDisplayDuration() * 1000);
    }
  }

  /** Data that changes nothing renders nothing, so the show goes on from here. */
  private _takeStagedModel(model: Model): void {
    Log.debug('FeedTile: Updating news tile with new model');
    this._stagedModel = null;
    this.setModel(model);
    this._keepIndexInRange();
    this._scheduleCycle();
  }

  private _keepIndexInRange(): void {
    if (this._currentItemIndex >= this.getItems().length) {
      this._currentItemIndex = 0;
    }
  }

  private _stop(): void {
    clearTimeout(this._timeoutId);
    this._slide.stop();
    this._timers.stopAll();
  }
}
export default FeedTile;

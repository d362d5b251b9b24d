/** The bottom strip of a card: its actions, a button that shows more, and one that closes a child card. */
import '../library.ts';
import deepEqual from '../../../base/util/deepEqual.ts';
import { Button } from '../../../m/Button.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import followLanguage from '../../core/followLanguage.ts';
import type { FooterSection, StaticConfiguration } from '../manifest.ts';
import applyManifestValues from '../util/applyManifestValues.ts';
import BindingHelper from '../util/BindingHelper.ts';
import BindingResolver from '../util/BindingResolver.ts';
import type { CardPaginator } from '../util/CardPaginator.ts';
import cardText from '../util/cardText.ts';
import openCardShowMore from '../util/openCardShowMore.ts';
import resolveSection from '../util/resolveSection.ts';
import type { Card } from '../widgets/Card.ts';
import enabledState from './actions/enabledState.ts';
import FooterRenderer from './FooterRenderer.ts';

export interface FooterSettings {
  card: Card;
  /** The section as it is written. */
  configuration?: FooterSection | undefined;
  /**
   * Its pages can call for the "show more" button even if the content does not overflow.
   */
  paginator?: CardPaginator | undefined;
  /**
   * True forces the button. False or nothing leaves the decision to the card's manifest and does
   * not switch the button off.
   */
  showCloseButton?: boolean;
  /**
   * When set, a footer is made even if there is nothing to put into it yet.
   */
  detectVisibility?: boolean;
}

/**
 * Hidden means that these aggregations are internal to the control; it says nothing about whether
 * the buttons can be seen.
 */
const hidden = { multiple: false, visibility: 'hidden' } as const;

/**
 * The two buttons are made and dropped in `onBeforeRendering`, according to the properties and the
 * paginator, so they do not exist before the first rendering. The footer owns them and the strip,
 * but only refers to its card and listens to its paginator.
 */
export class Footer extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.cards.Footer', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: {
          showCloseButton: { type: 'boolean', defaultValue: false },
          /** The content overflows. */
          showMoreButton: { type: 'boolean', defaultValue: false },
          /** The footer is visible exactly while one of its items is, whatever its section says. */
          detectVisibility: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          actionsStrip: { type: 'kaw.ui.integration.controls.ActionsStrip', multiple: false },
          _showMore: { type: 'kaw.m.Button', ...hidden },
          _closeButton: { type: 'kaw.m.Button', ...hidden },
        },
        associations: { card: { type: 'kaw.ui.integration.widgets.Card' } },
      },
      renderer: FooterRenderer,
    });
  }

  /**
   * The section with its bindings turned into binding infos. It is an empty object until `create`
   * fills it, so readers need no check for null. `declare` emits no field, so a value that is set
   * while the super constructor runs is not overwritten.
   */
  declare _configuration: FooterSection;
  /**
   * To be changed through `setPaginator` only, which moves the listener along.
   */
  declare _paginator: CardPaginator | undefined;
  /**
   * True from a press of "show more" until its dialog has opened or closed; undefined before the
   * first press, which counts as false.
   */
  declare _isDialogOpening: boolean;

  constructor(...args: Arguments<Footer>) {
    super(...args);
  }

  /** None for a card that has nothing to put into it. */
  static create(settings: FooterSettings): Footer | undefined {
    const { card, configuration, paginator, detectVisibility } = settings;
    const showCloseButton = settings.showCloseButton || Footer._shouldShowCloseButton(card);
    // A section that merely switches the close button off counts as empty. With any further
    // member, such as `visible`, it does not, and a footer is made.
    const isEmpty = !configuration || deepEqual(configuration, { closeButton: { visible: false } });
    if (isEmpty && !showCloseButton && !detectVisibility) {
      return undefined;
    }

    const section = BindingHelper.createBindingInfos(
      configuration ?? {},
      card.getBindingNamespaces(),
    );
    // The section is stored right after construction, because rendering and the static
    // configuration read it from the footer.
    const footer = new Footer({ card, showCloseButton, detectVisibility });
    footer._configuration = section;
    // The class of the strip is requested here, so a footer without a strip does not need that
    // module.
    if (section.actionsStrip) {
      const ActionsStrip = kaw.ui.requireSync('kaw/ui/integration/controls/ActionsStrip');
      footer.setActionsStrip(ActionsStrip.create(section.actionsStrip, card, true));
    }
    return applyManifestValues(footer, { visible: section.visible }).setPaginator(paginator);
  }

  /** A child card has one unless its footer section, or else its header section, says otherwise. */
  static _shouldShowCloseButton(card: Card): boolean {
    // `??` passes on only what is missing, so a false in the footer section stands and the header
    // is not asked. With nothing in the footer and false in the header there is no button; with
    // nothing in either, the default is true.
    const read = (part: string) => card.getManifestEntry(`/kaw.card/${part}/closeButton/visible`);
    return (
      !!card.getOpener() &&
      enabledState.isOn(resolveSection(read('footer') ?? read('header') ?? true, card))
    );
  }

  override init(): void {
    this._configuration = {};
  }

  /**
   * The footer does not destroy the paginator, so it must at least take its listener off it.
   */
  override exit(): void {
    this.setPaginator(undefined);
  }

  override onBeforeRendering(): void {
    // While the strip still waits for data its items are left as they are; `onDataChanged` enables
    // them later.
    if (!this._awaitsData()) {
      this.getActionsStrip()?.enableItems();
    }
    // Must come before the detection of visibility, which counts the buttons that are visible now.
    this._updateButtons();
    if (this.getDetectVisibility()) {
      this._detectVisibility();
    }
  }

  /** The data of the card has changed. */
  onDataChanged(): void {
    this.getActionsStrip()?.onDataChanged();
    this.getActionsStrip()?.enableItems();
    this.invalidate();
  }

  /**
   * The association holds an id, so the card is looked up anew at each call.
   */
  getCardInstance(): Card {
    return Element.getElementById<Card>(this.getCard())!;
  }

  getConfiguration(): FooterSection {
    return this._configuration;
  }

  /**
   * The old listener goes before the new one comes, so setting the same paginator twice does not
   * make it report twice. Undefined just detaches.
   */
  setPaginator(paginator: CardPaginator | undefined): this {
    this._paginator?.detachEvent('_ready', this._onPaginatorReady, this);
    this._paginator = paginator;
    paginator?.attachEvent('_ready', this._onPaginatorReady, this);
    return this;
  }

  /** The card has classes that go by its footer, and may be writing them just now. */
  override setVisible(isVisible: boolean | null | undefined): this {
    // The property is read before and after, rather than compared with the argument, which may be
    // null or undefined. An unchanged value leaves the card alone; this matters because
    // `_detectVisibility` calls this during each rendering.
    const wasVisible = this.getVisible();
    this.setProperty('visible', isVisible);
    if (wasVisible !== this.getVisible()) {
      // Put off to a microtask, so that the invalidation does not fall into a rendering that is
      // under way. The card may be gone by then.
      Promise.resolve().then(() => this.getCardInstance()?.invalidate());
    }
    return this;
  }

  /** Without it, the section has its say again. */
  setDetectVisibility(detects: boolean | null | undefined): this {
    // Has to run before the property is set, as it looks for the change from on to off. A section
    // without `visible` makes the footer visible again.
    if (this.getDetectVisibility() && !detects) {
      applyManifestValues(this, { visible: this._configuration.visible ?? true });
      this.getCardInstance().removeStyleClass('kawUiIntCardFooterInvisible');
    }
    return this.setProperty('detectVisibility', detects);
  }

  /**
   * Goes by the `visible` property of the buttons: a "show more" button may exist and still not
   * count.
   */
  hasVisibleItems(): boolean {
    return (
      !!this.getActionsStrip()?.hasVisibleItems() ||
      this._getButtons().some((button) => button.getVisible())
    );
  }

  /**
   * The strip is asked first, then "show more", then the close button. The result is false, not
   * undefined, if there is none.
   */
  getFirstFocusableItem(): Control | false {
    return (
      this.getActionsStrip()?.getFirstFocusableItem() ??
      this._getButtons().find((button) => button.getVisible()) ??
      false
    );
  }

  /** Free of bindings. The close button has an action as any other, so that the app can press it. */
  getStaticConfiguration(): StaticConfiguration {
    // These three are taken out because each is described by its own source below; what remains is
    // resolved against the footer's binding path.
    const { actionsStrip, paginator, closeButton, ...others } = this._configuration;
    const path = this.getBindingContext()?.getPath();
    return {
      ...BindingResolver.resolveValue(others, this, path, true),
      actionsStrip: this.getActionsStrip()?.getStaticConfiguration(),
      paginator: this._paginator?.getStaticConfiguration(),
      closeButton: this.getShowCloseButton()
        ? {
            visible: true,
            text: cardText('CARD_DIALOG_CLOSE_BUTTON'),
            actions: [{ type: 'HideCard' }],
          }
        : undefined,
    };
  }

  /**
   * The order is also the order of rendering and of focus. Buttons that do not exist at the moment
   * are left out.
   */
  _getButtons(): Button[] {
    const buttons = [this.getAggregation('_showMore'), this.getAggregation('_closeButton')];
    return buttons.filter((button) => !!button);
  }

  /** Whether the actions strip depends on data, be it only in the parameters of an action. */
  _hasBinding(): boolean {
    return holdsBinding(this._configuration.actionsStrip);
  }

  /** An action must not be fired with parameters that have not arrived yet. */
  _awaitsData(): boolean {
    // Both must hold: a strip with fixed values only can be used at once, even while the card
    // loads.
    return this.getCardInstance().isLoading() && this._hasBinding();
  }

  _updateButtons(): void {
    // A paginator that is not active calls for the button even before it knows of more pages. The
    // button then exists but is hidden, and `_onPaginatorReady` has something to show.
    const hasPages = !!this._paginator && !this._paginator.getActive();
    if (!this.getShowMoreButton() && !hasPages) {
      this.destroyAggregation('_showMore');
    } else if (!this.getAggregation('_showMore')) {
      // An existing button is kept, as a second one would get the same id.
      this.setAggregation('_showMore', this._createShowMore());
    }
    this.getAggregation('_showMore')?.setVisible(this._hasMoreToShow());

    if (!this.getShowCloseButton()) {
      this.destroyAggregation('_closeButton');
    } else if (!this.getAggregation('_closeButton')) {
      this.setAggregation('_closeButton', this._createCloseButton());
    }
  }

  _createShowMore(): Button {
    const button = new Button(this.getId('showMore'), {
      type: 'Transparent',
      ariaHasPopup: 'Dialog',
      press: () => this._showMore(),
    });
    followLanguage(button, () => button.setText(cardText('CARD_FOOTER_SHOW_MORE')));
    return button.addStyleClass('kawFCardFooterShowMoreButton');
  }

  _createCloseButton(): Button {
    const button = new Button(this.getId('closeBtn'), {
      type: 'Emphasized',
      press: () => this.getCardInstance().hide(),
    });
    return followLanguage(button, () => button.setText(cardText('CARD_DIALOG_CLOSE_BUTTON')));
  }

  /**
   * Overflowing content is enough by itself; otherwise the paginator decides, and without one the
   * answer is no.
   */
  _hasMoreToShow(): boolean {
    return this.getShowMoreButton() || !!this._paginator?.hasMore();
  }

  _onPaginatorReady(): void {
    // The event may come before the first rendering, when there is no button yet; `_updateButtons`
    // then sets the same state.
    this.getAggregation('_showMore')?.setVisible(this._hasMoreToShow());
    // The button takes care of its own change. Only a footer that follows its items has to be
    // judged anew, which happens in `onBeforeRendering`.
    if (this.getDetectVisibility()) {
      this.invalidate();
    }
  }

  /** A second press while the dialog opens would open another. */
  _showMore(): void {
    if (this._isDialogOpening) {
      return;
    }
    // The paginator's dialog goes first; the card's own is opened if there is no paginator or it
    // returns no dialog.
    const dialog = this._paginator?.openDialog() ?? openCardShowMore(this.getCardInstance());
    const release = () => {
      this._isDialogOpening = false;
    };
    // Set only once there is a dialog, so an error while opening does not lock the button. Closing
    // releases it too, in case the dialog goes away without having opened.
    this._isDialogOpening = true;
    dialog.attachEventOnce('afterOpen', release).attachEventOnce('afterClose', release);
  }

  /**
   * Runs within `onBeforeRendering`, so its result already holds for the rendering that follows.
   */
  _detectVisibility(): void {
    const card = this.getCardInstance();
    const isVisible = this.hasVisibleItems();
    // a binding would write the finding into the card's data
    this.unbindProperty('visible', true);
    card.toggleStyleClass('kawUiIntCardFooterInvisible', !isVisible);
    this.setVisible(isVisible);
  }
}

export default Footer;

/**
 * Searches arrays and objects at any depth, so a binding info in the parameters of one button's
 * action is found. The check for a truthy value keeps null out, whose `typeof` is "object" as
 * well.
 */
function holdsBinding(value: unknown): boolean {
  return (
    BindingHelper.isBindingInfo(value) ||
    (typeof value === 'object' && !!value && Object.values(value).some(holdsBinding))
  );
}

/** Builds the actions, the header, the paginator, the footer and the content of a card. */
import type { Event } from '../../../base/Event.ts';
import { CardActions } from '../../cards/actions/CardActions.ts';
import type { BaseContent } from '../../cards/BaseContent.ts';
import type { CardHeader } from '../../cards/parts.ts';
import type {
  CardAction,
  ContentSection,
  FooterSection,
  HeaderSection,
  PaginatorSection,
} from '../../manifest.ts';
import { BaseFactory } from '../../util/BaseFactory.ts';
import { CardPaginator } from '../../util/CardPaginator.ts';
import { ContentFactory } from '../../util/ContentFactory.ts';
import errorMessages, { type ErrorInfo } from '../../util/errorMessages.ts';
import type { Card } from '../Card.ts';
import type { ReadinessEvent } from './CardReadiness.ts';
import mimicHeader from './mimicHeader.ts';

/**
 * Each apply method reads its section of the processed manifest, removes the part built before and
 * puts the new one on the card, except that a form may stay. Header, paginator and content each
 * owe the card a readiness event, reported at once when there is nothing to wait for; without it
 * the card would not become ready. Actions and footer report nothing. The paginator has to be
 * applied before the footer and the content, since both are handed the present one.
 */
export class CardParts {
  paginator: CardPaginator | undefined;

  private readonly card: Card;
  private readonly contentFactory: ContentFactory;
  private actions: CardActions | undefined;
  /**
   * Undoes what mimicHeader did; set only while a header has it in effect.
   */
  private endMimic: (() => void) | undefined;

  constructor(card: Card) {
    this.card = card;
    this.contentFactory = new ContentFactory(card);
  }

  applyActions(): void {
    const { card } = this;
    const { actions } = this.parse({ actions: this.get<CardAction[]>('actions') });
    this.destroyActions();
    if (actions) {
      this.actions = new CardActions({ card });
      this.actions.attach({
        area: 'Card',
        control: card,
        actions,
        enabledPropertyName: 'interactive',
      });
    }
  }

  applyHeader(): void {
    const { card } = this;
    const section = this.get<HeaderSection>('header');
    this.destroyHeader();
    if (!section) {
      // No header will fire '_ready', so the event is reported here; otherwise it would stay
      // awaited.
      card._readiness.report('_headerReady');
      return;
    }

    const header = this.createHeader(this.parse(section));
    this.listen(header, '_ready', '_headerReady');
    // Only header actions count here: a list item whose card has actions of its own does without
    // the mimicry.
    if (card.isRoleListItem() && section.actions && !this.get('actions')) {
      this.endMimic = mimicHeader(card, header);
    }
  }

  /** Only in a child card does the paginator go beyond the first page. */
  applyPaginator(): void {
    const { card } = this;
    const configuration = this.get<PaginatorSection>('footer/paginator');
    const paginatorModel = card._models.internal.paginator;
    this.paginator?.reset();
    this.paginator?.destroy();
    this.paginator = configuration
      ? CardPaginator.create({ card, configuration, paginatorModel, active: !!card.getOpener() })
      : undefined;

    // A missing or inactive paginator has nothing to load and counts as ready at once.
    if (this.paginator?.getActive()) {
      this.paginator.attachEventOnce('_ready', card._readiness.reporter('_paginatorReady'));
    } else {
      card._readiness.report('_paginatorReady');
    }
  }

  applyFooter(): void {
    const { card, paginator } = this;
    const configuration = this.get<FooterSection>('footer');
    const showCloseButton = card.getShowCloseButton();
    const detectVisibility = card.getOverflow() === 'ShowMore';
    // Goes before the test below, so that a card that no longer needs a footer loses the old one.
    card.destroyAggregation('_footer');

    // A footer can exist without a section of its own: overflow 'ShowMore', a close button or an
    // opener is enough.
    if (configuration || showCloseButton || detectVisibility || card.getOpener()) {
      const Footer = kaw.ui.requireSync('kaw/ui/integration/cards/Footer');
      const settings = { card, configuration, paginator, showCloseButton, detectVisibility };
      card.setAggregation('_footer', Footer.create(settings));
    }
  }

  /** Whether a changed filter leaves the form as it was described, if perhaps with the data of another record. */
  isFormSame(): boolean {
    const { card } = this;
    // Without content the first test is already false, and the data is not compared.
    return (
      !!card.getBaseContent()?.isFormOf(this.getContentManifest()) &&
      card._data.isPlaceOf(this.get('data'))
    );
  }

  /** A form can stay, with what has been typed into it. */
  applyContent(keepsForm = false): void {
    const { card } = this;
    const contentManifest = this.getContentManifest();
    // Stays undefined if there is no content to keep, and then the content is built anew.
    const form = keepsForm ? card.getBaseContent() : undefined;
    card.setRoleDescription(this.get('type'));

    if (form && contentManifest) {
      form.setServiceManager(card.getServiceManager());
      form.followConfiguration(contentManifest);
      // Not listen: the error handler attached when the form was created is still there, and a
      // second one would handle each failure twice. Only readiness has to be awaited again, for
      // the new generation.
      this.awaitPart(form, 'ready', '_contentReady');
    } else {
      card.destroyAggregation('_content');
      if (!contentManifest || this.isContentIgnored()) {
        card._readiness.report('_contentReady');
      } else {
        this.createContent(contentManifest);
      }
    }
    this.paginator?.attach(card.getBaseContent());
  }

  /**
   * Gives null if there is no content section, or if one lacks the card type. A component card
   * gets an object even without a section, holding just the whole manifest as componentManifest.
   */
  getContentManifest(): ContentSection | null {
    const section = this.get<ContentSection>('content');
    if (section && !this.get('type')) {
      this.card._processing.logSevereError('Card type property is mandatory!');
      return null;
    }
    if (this.isComponentCard()) {
      return { ...section, componentManifest: this.card.getManifestEntry('/') ?? undefined };
    }
    return section ?? null;
  }

  isContentIgnored(): boolean {
    // Content needs a type beside it, while a component card needs no content section. The variant
    // 'HeaderOnly' overrides both: a typed card with content is then still ignored.
    const hasContent = (this.get('content') && this.get('type')) || this.isComponentCard();
    return !hasContent || this.card.getDisplayVariant() === 'HeaderOnly';
  }

  /** The card can have new parts afterwards. */
  destroy(): void {
    this.paginator?.destroy();
    // Cleared so that parts built later are not handed a destroyed paginator.
    this.paginator = undefined;
    this.destroyActions();
    this.destroyHeader();
    for (const name of ['_filterBar', '_content', '_footer']) {
      this.card.destroyAggregation(name);
    }
  }

  private createHeader(section: HeaderSection): CardHeader {
    const { card } = this;
    // Case doesn't matter: 'Numeric' and 'numeric' both give NumericHeader. A missing type becomes
    // the text 'undefined' and gives Header.
    const name = String(section.type).toLowerCase() === 'numeric' ? 'NumericHeader' : 'Header';
    const Header = kaw.ui.requireSync(`kaw/ui/integration/cards/${name}`);
    const toolbar = card._getActionsToolbar();
    const header = Header.create(card.getId('header'), section, toolbar, card.getIconFormatter());

    card.setAggregation('_header', header);
    header.setCard(card);
    return header;
  }

  private createContent(contentManifest: ContentSection): void {
    const { card } = this;
    let content: BaseContent;
    try {
      content = this.contentFactory.create({
        cardType: String(this.get('type')),
        contentManifest,
        cardManifest: card._processing.getWrapper(),
        serviceManager: card.getServiceManager(),
        dataProviderFactory: card.getDataProviderFactory(),
        iconFormatter: card.getIconFormatter(),
        noDataConfiguration: this.get('configuration/messages/noData'),
        paginator: this.paginator,
        overflowWithShowMore: card.getOverflow() === 'ShowMore',
      });
    } catch (error) {
      // No content is set and '_contentReady' is not reported from here; the failure goes to the
      // card's error handling instead.
      card._handleError(this.explain(error));
      return;
    }
    // Set before listening, because a content that is already ready is reported at once, and
    // whoever hears that should find it on the card.
    card.setAggregation('_content', content);
    this.listen(content, 'ready', '_contentReady');
  }

  /** The next card asks again for a module that could not be had. */
  private explain(error: unknown): ErrorInfo {
    if ((error as Error).name !== 'ModuleError') {
      return errorMessages.configurationError(error, this.card);
    }
    kaw.ui.loader._.forgetFailures('kaw/');
    return errorMessages.dependenciesError(error);
  }

  private listen(part: CardHeader | BaseContent, readyEvent: string, event: ReadinessEvent): void {
    const { card } = this;
    part.attachEvent('_error', (failure: Event<{ errorInfo: ErrorInfo }>) =>
      card._handleError(failure.getParameter('errorInfo')),
    );
    this.awaitPart(part, readyEvent, event);
  }

  /**
   * A part that is already ready may not fire its event again, so its state is asked first. The
   * reporter belongs to the present generation: if the card is processed anew before the part is
   * ready, its late event counts for nothing.
   */
  private awaitPart(
    part: CardHeader | BaseContent,
    readyEvent: string,
    event: ReadinessEvent,
  ): void {
    const { card } = this;
    if (part.isReady()) {
      card._readiness.report(event);
    } else {
      part.attachEventOnce(readyEvent, card._readiness.reporter(event));
    }
  }

  private destroyActions(): void {
    if (this.actions) {
      this.actions.destroy();
      this.actions = undefined;
      // Unbound first, so that a binding left on the property cannot set it to true again.
      this.card.unbindProperty('interactive').setInteractive(false);
    }
  }

  /** The toolbar is the card's, and moves on to the next header. */
  private destroyHeader(): void {
    // Runs while the old header is still on the card, and is then forgotten so that a second call
    // does nothing.
    this.endMimic?.();
    this.endMimic = undefined;
    this.card.getCardHeader()?.setToolbar(null);
    this.card.destroyAggregation('_header');
  }

  private isComponentCard(): boolean {
    return String(this.get('type')).toLowerCase() === 'component';
  }

  private parse<Section extends object>(section: Section): Section {
    return new BaseFactory(this.card).createBindingInfos(section);
  }

  /**
   * Paths are relative to the card's section: 'footer/paginator' reads
   * '/kaw.card/footer/paginator'. Gives undefined while no manifest is loaded.
   */
  private get<Value>(path: string): Value | undefined {
    return this.card._processing.get<Value>(`/kaw.card/${path}`);
  }
}

export default CardParts;

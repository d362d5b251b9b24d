/** Makes the content of a card from its type and its section. */

import Log from '../../../base/Log.ts';
import changeRound from '../../base/changeRound.ts';
import unfinishedWork from '../../base/unfinishedWork.ts';
import { CardActions } from '../cards/actions/CardActions.ts';
import type { BaseContent } from '../cards/BaseContent.ts';
import type { IconFormatter } from '../formatters/IconFormatter.ts';
import type { ContentSection, NoDataSection } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';
import type { CardPaginator } from './CardPaginator.ts';
import type { CardServiceManager } from './CardServiceManager.ts';
import { DataFeed } from './DataFeed.ts';
import type { DataProviderFactory } from './DataProviderFactory.ts';
import errorMessages from './errorMessages.ts';
import type { Manifest } from './Manifest.ts';
import Utils from './Utils.ts';

export interface ContentSettings {
  cardType: string;
  contentManifest: ContentSection;
  cardManifest?: Manifest | undefined;
  serviceManager?: CardServiceManager | undefined;
  dataProviderFactory?: DataProviderFactory | undefined;
  iconFormatter?: IconFormatter | undefined;
  noDataConfiguration?: NoDataSection | undefined;
  paginator?: CardPaginator | undefined;
  overflowWithShowMore?: boolean;
}

/** By the card type in lower case. A module runs when the first card of its type needs it. */
const CONTENT_MODULES = new Map([
  ['adaptivecard', 'kaw/ui/integration/cards/AdaptiveContent'],
  ['analytical', 'kaw/ui/integration/cards/AnalyticalContent'],
  ['calendar', 'kaw/ui/integration/cards/CalendarContent'],
  ['component', 'kaw/ui/integration/cards/ComponentContent'],
  ['list', 'kaw/ui/integration/cards/ListContent'],
  ['lumidra', 'kaw/ui/integration/cards/LumidraContent'],
  ['object', 'kaw/ui/integration/cards/ObjectContent'],
  ['table', 'kaw/ui/integration/cards/TableContent'],
  ['timeline', 'kaw/ui/integration/cards/TimelineContent'],
  ['webpage', 'kaw/ui/integration/cards/WebPageContent'],
]);

export class ContentFactory {
  private readonly card: Card;

  constructor(card: Card) {
    this.card = card;
  }

  /**
   * Answers at once; the content applies its configuration when its dependencies are there. Throws
   * for a type without a class, and for a section that can't be read.
   */
  create(settings: ContentSettings): BaseContent {
    const { cardType, overflowWithShowMore } = settings;
    const ContentClass = this.getClass(cardType);
    if (!ContentClass) {
      throw new Error(`${cardType.toUpperCase()} content type is not supported.`);
    }

    const content = new ContentClass({ card: this.card, overflowWithShowMore });
    try {
      unfinishedWork.guard(() => this.equip(content, settings));
    } catch (error) {
      content.destroy();
      throw error;
    }
    const dependencies = this.loadDependencies(content, settings.cardManifest);
    content.setLoadDependenciesPromise(dependencies);
    dependencies.then((areLoaded) => areLoaded && applyConfiguration(content));
    return content;
  }

  getClass(type: string): typeof BaseContent | undefined {
    const name = CONTENT_MODULES.get(type.toLowerCase());
    return name ? kaw.ui.requireSync<typeof BaseContent>(name) : undefined;
  }

  private equip(content: BaseContent, settings: ContentSettings): void {
    content.setCardDataProvider?.(this.card.getDataProvider());
    content.setServiceManager(settings.serviceManager);
    content.setDataProviderFactory(settings.dataProviderFactory);
    content.setIconFormatter(settings.iconFormatter);
    content.setActions(new CardActions({ card: this.card }));
    content.setConfiguration(settings.contentManifest);
    content.setNoDataConfiguration(settings.noDataConfiguration);
    if (!content.setCardDataProvider) {
      content.setDataConfiguration(settings.contentManifest.data);
    }
    content.setPaginator?.(settings.paginator);
  }

  /** Never rejects. */
  private async loadDependencies(content: BaseContent, manifest?: Manifest): Promise<boolean> {
    const loaders = [
      async () => content.loadDependencies(manifest),
      async () => this.card.getExtension()?.loadDependencies(),
    ];
    try {
      await Promise.all(loaders.map((load) => load()));
      return true;
    } catch (reason) {
      // the next card of that type asks again
      kaw.ui.loader._.forgetFailures('kaw/');
      if (!content.isDestroyed()) {
        reportFailure(content, reason);
      }
      return false;
    }
  }
}

export default ContentFactory;

/** Data that is there already must cost no more than data that comes later: a value that doesn't fit is logged. */
function applyConfiguration(content: BaseContent): void {
  const apply = () => {
    try {
      unfinishedWork.guard(() => content.applyConfiguration());
    } catch (error) {
      content.handleError(errorMessages.configurationError(error, content.getCardInstance()));
    }
  };
  if (!content.isDestroyed()) {
    DataFeed.write(() => changeRound.run(apply));
  }
}

/** Who fails without a reason has said all there is to say, but the content must not wait for ever. */
function reportFailure(content: BaseContent, reason: unknown): void {
  const errorInfo = errorMessages.dependenciesError(reason);
  if (reason) {
    Log.error(Utils.messageOf(reason), null, 'kaw.ui.integration.util.ContentFactory');
    content.handleError(errorInfo);
  } else if (content.getAggregation('_blockingMessage')) {
    content._settle();
  } else {
    content.showBlockingMessage(errorMessages.toBlockingMessage(errorInfo));
  }
}

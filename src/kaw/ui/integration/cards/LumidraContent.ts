/** The content of a card that shows a widget of the analytics service. The widget is drawn only for an image. */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ContentSection } from '../manifest.ts';
import LumidraHelper from '../util/LumidraHelper.ts';
import { BaseContent } from './BaseContent.ts';
import LumidraContentRenderer from './LumidraContentRenderer.ts';

/** Its other members tell the widget what to show. */
export interface LumidraSection extends ContentSection {
  /** As "20rem". "14rem" by default. */
  minHeight?: string;
}

/** What a widget is drawn in. The root of the markup has the id. */
export interface WidgetContainer {
  id: string;
  markup: string;
}

export class LumidraContent extends BaseContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.LumidraContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: LumidraContentRenderer,
    });
  }

  declare _configuration: LumidraSection;

  constructor(...args: Arguments<LumidraContent>) {
    super(...args);
  }

  override loadDependencies(): Promise<void> {
    return LumidraHelper.loadWidget(this.getCardInstance().getHostInstance());
  }

  override applyConfiguration(): void {
    const { actions } = this.getParsedConfiguration();
    this.getActions()?.attach({ area: 'Content', control: this, actions });
  }

  /** The same for all contents that the card gets over time. */
  getWidgetContainer(): WidgetContainer {
    const id = this.getCardInstance().getId('widget');
    return { id, markup: `<div id="${id}" style="width: 100%; height: 100%"></div>` };
  }
}

export default LumidraContent;

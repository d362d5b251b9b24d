/**
 * Has the widget of a card drawn, exported and summed up. The widget script draws each "qex-widget"
 * element by the JSON of its attribute "settings", and its export waits until that is done.
 */
import type { LumidraContent } from '../../ui/integration/cards/LumidraContent.ts';
import LumidraHelper from '../../ui/integration/util/LumidraHelper.ts';
import type { Card } from '../../ui/integration/widgets/Card.ts';
import bridgeLog from '../bridgeLog.ts';
import type { CardInfo, SvgRequest } from '../CardInfo.ts';
import whenSettled from '../images/whenSettled.ts';
import nativeEvents from '../nativeEvents.ts';
import widgetRoot from './widgetRoot.ts';

/** In milliseconds. The script is not ours, and all further images of the card wait for this one. */
const EXPORT_TIME = 30_000;

const widgetImages = {
  async processQEXRequest(info: CardInfo, request: SvgRequest): Promise<string> {
    const { width, height, colorScheme, options } = request;
    const content = findContent(await whenSettled(info));
    const container = content.getWidgetContainer();
    const settings = {
      content: content.getStaticConfiguration(),
      width,
      height,
      colorScheme,
      customStyles: options.customStyles,
    };

    widgetRoot.setupDomRefForQEX(info, width, height, container);
    placeWidget(container.id, JSON.stringify(settings), !!options.remember);
    return completeQEX(info, container.id);
  },

  /** Follows an image whose request asks for it. A failure costs only the summary. */
  async sendSummary(info: CardInfo, { options }: SvgRequest): Promise<void> {
    if (!options.enableWidgetSummary) {
      return;
    }
    const start = Date.now();
    try {
      const summary = await LumidraHelper.getWidget()!.getWidgetSummary(info.widgetContainerId!);
      logDuration('Widget Summary', start, info);
      if (summary && !info.isDestroyed) {
        nativeEvents.notifyMessage(info, summary);
      }
    } catch (error) {
      bridgeLog.warning(
        `Error processing QEX: Failed to get widget summary: ${error} for ${widgetImages.nameOf(info)}`,
      );
    }
  },

  /** As the log calls the card. */
  nameOf({ cardId, widgetContainerId }: CardInfo): string {
    return `card Id ${cardId} (widget container ID: ${widgetContainerId})`;
  },
};

export default widgetImages;

/** Throws what the card shows in place of a widget. */
function findContent(card: Card): LumidraContent {
  const content = card.getBaseContent();
  const message = card.getFailure() ?? content?.getBlockingMessage();
  const Content = kaw.ui.requireSync('kaw/ui/integration/cards/LumidraContent');

  if (message || !(content instanceof Content)) {
    throw new Error(message?.title || 'The card has no widget');
  }
  return content;
}

/** A remembered widget is exported again without being drawn anew, unless its settings differ. */
function placeWidget(containerId: string, settings: string, remember: boolean): void {
  const container = document.getElementById(containerId)!;

  if (!remember || container.firstElementChild?.getAttribute('settings') !== settings) {
    const widget = document.createElement('qex-widget');
    widget.setAttribute('settings', settings);
    container.replaceChildren(widget);
  }
}

/** Where the export is empty, the chart is cut out of the widget. */
async function completeQEX(info: CardInfo, containerId: string): Promise<string> {
  const start = Date.now();

  logDuration('Completion', info.svgRequested?.start ?? start, info);
  try {
    const exported = await inTime(LumidraHelper.getWidget()!.export(containerId, 'svg', {}));
    const svg = exported || widgetRoot.extractQEXSVG(info);
    if (!svg) {
      throw new Error('The widget shows no chart');
    }
    logDuration('Export', start, info);
    return svg;
  } catch (error) {
    throw new Error(`Could not extract SVG from DOM: ${error}`);
  }
}

function inTime(exported: Promise<string>): Promise<string> {
  let timer: ReturnType<typeof setTimeout>;
  const expiry = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`No export within ${EXPORT_TIME} ms`)), EXPORT_TIME);
  });
  return Promise.race([exported, expiry]).finally(() => clearTimeout(timer));
}

function logDuration(step: string, start: number, { cardId }: CardInfo): void {
  bridgeLog.debug(`QEX event (${step}): ${Date.now() - start}ms for card Id ${cardId}`);
}

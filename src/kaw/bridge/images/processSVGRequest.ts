/** Draws the chart of an analytical card as an image, whatever happens to the card meanwhile. */
import { RenderManager } from '../../ui/core/RenderManager.ts';
import type { AnalyticalContent } from '../../ui/integration/cards/AnalyticalContent.ts';
import type { Card } from '../../ui/integration/widgets/Card.ts';
import type { VizFrame } from '../../viz/zt5/controls/VizFrame.ts';
import type { CardInfo, SvgRequest } from '../CardInfo.ts';
import imageRoot from './imageRoot.ts';
import looks, { type Look } from './looks.ts';
import whenSettled from './whenSettled.ts';

/** A card that renders itself takes its content back out of the image root. */
const MAX_ATTEMPTS = 5;

/** In milliseconds. A chart with outside code may never report, and the card's next images wait for it. */
const DRAWING_TIME = 30_000;

async function processSVGRequest(info: CardInfo, request: SvgRequest): Promise<string> {
  const { colorScheme, options } = request;
  const look = await looks.get(colorScheme, options.customStyles);

  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    const svg = await drawOnce(info, await whenSettled(info), request, look);
    if (svg) {
      return svg;
    }
  }
  throw new Error('No chart was found');
}

export default processSVGRequest;

/**
 * Nothing where the card has come in between. Each image gets a chart of its own, so it is drawn once
 * and does not depend on the images before it; between two images nothing is drawn.
 */
async function drawOnce(
  info: CardInfo,
  card: Card,
  { width, height }: SvgRequest,
  look: Look,
): Promise<string | undefined> {
  const { content, chart } = findChart(card);
  const root = imageRoot.setupDomRefForViz(info, width, height);

  try {
    chart._drawAnew(look);
    const isDrawn = await draw(card, content, chart, root);
    return isDrawn ? imageRoot.extractVizSVG(info, width, height, chart._getSketch()) : undefined;
  } finally {
    chart._rest();
  }
}

/** Throws what the card shows in place of a chart. */
function findChart(card: Card): { content: AnalyticalContent; chart: VizFrame } {
  const found = card.getBaseContent();
  const Content = kaw.ui.requireSync('kaw/ui/integration/cards/AnalyticalContent');
  const content = found instanceof Content ? found : undefined;
  const message = card.getFailure() ?? found?.getBlockingMessage();

  if (message || !content?._chart?._isDataReady()) {
    throw new Error(message?.title || 'The card has no chart');
  }
  return { content, chart: content._chart };
}

/** False where the chart has lost its element, so that it may never report. */
function draw(
  card: Card,
  content: AnalyticalContent,
  chart: VizFrame,
  root: HTMLElement,
): Promise<boolean> {
  const detachers: (() => void)[] = [];

  return new Promise<boolean>((resolve, reject) => {
    // biome-ignore lint/suspicious/noExplicitAny: each event tells something else
    const listen = (source: Card | VizFrame, name: string, listener: (event: any) => void) => {
      source.attachEvent(name, listener);
      detachers.push(() => source.detachEvent(name, listener));
    };

    listen(chart, 'renderComplete', () => resolve(true));
    listen(chart, 'renderFail', (event) => reject(event.getParameter('error')));
    listen(card, 'stateChanged', () => {
      if (chart.isDestroyed() || card.getBaseContent()?.getBlockingMessage()) {
        resolve(false);
      }
    });

    if (!chart._sketchAt(root)) {
      const giveUp = () => reject(new Error(`No chart within ${DRAWING_TIME} ms`));
      const timer = setTimeout(giveUp, DRAWING_TIME);

      detachers.push(() => clearTimeout(timer));
      new RenderManager().render(content, root, true);
    }
  }).finally(() => detachers.forEach((detach) => void detach()));
}

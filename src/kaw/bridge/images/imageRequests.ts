/** The app's requests for images. A card serves one at a time, and each gets exactly one answer. */
import isPlainObject from '../../base/util/isPlainObject.ts';
import Utils from '../../ui/integration/util/Utils.ts';
import bridgeLog from '../bridgeLog.ts';
import type { CardInfo, SvgRequest } from '../CardInfo.ts';
import cardRegistry from '../cardRegistry.ts';
import type { ImageRequest, WidgetRequest } from '../contract.ts';
import nativeEvents from '../nativeEvents.ts';
import widgetImages from '../widgets/widgetImages.ts';
import processSVGRequest from './processSVGRequest.ts';

/** In pixels. No screen or printer needs more, and a chart draws the more lines the larger it is. */
const MAX_LENGTH = 100_000;

interface Renderer {
  /** What the app calls, for which cards, and what it is told of any other. */
  operation: string;
  cardType: string;
  refusal: string;
  /** Answers the SVG text, or rejects with what the app is told. */
  draw(info: CardInfo, request: SvgRequest): Promise<string>;
  /** Runs when the app has the image. */
  followUp?(info: CardInfo, request: SvgRequest): void;
  /** What the message of a failure begins with. */
  failure: string;
  /** How the log calls the card. */
  nameOf(info: CardInfo): string;
  isWidget: boolean;
}

const CHART_RENDERER: Renderer = {
  operation: 'generateSvg',
  cardType: 'Analytical',
  refusal: 'Missing or invalid manifest for SVG',
  draw: processSVGRequest,
  failure: 'Failed to render SVG',
  nameOf: ({ cardId }) => `card Id ${cardId}`,
  isWidget: false,
};

const WIDGET_RENDERER: Renderer = {
  operation: 'generateQEX',
  cardType: 'Lumidra',
  refusal: 'Missing or invalid manifest for QEX',
  draw: widgetImages.processQEXRequest,
  followUp: widgetImages.sendSummary,
  failure: 'Error processing QEX',
  nameOf: widgetImages.nameOf,
  isWidget: true,
};

/** By the type of the request. */
const RENDERERS = new Map([
  ['Viz', CHART_RENDERER],
  ['QEX', WIDGET_RENDERER],
]);

const imageRequests = {
  /**
   * Asks for the chart of an analytical card. The styles are values of theme parameters, which lie
   * over those of the scheme. The answer is an "updatedSVG" or an "errorSVG" with the key.
   */
  generateSvg(...request: ImageRequest): void {
    ask('Viz', request);
  },

  /** The same for the widget of a "Lumidra" card. Its summary follows as a "widgetSummary". */
  generateQEX(...request: WidgetRequest): void {
    const [enableWidgetSummary, remember] = [request[6] === true, request[7] === true];
    ask('QEX', request, { enableWidgetSummary, remember });
  },

  /** A request whose key is being served or is waiting is dropped: it shares that one's answer. */
  checkIfSVGRequested(info: CardInfo, request: SvgRequest): void {
    const { svgRequested, svgRequestQueue } = info;

    if (!svgRequested) {
      serve(info, request);
    } else if (![svgRequested, ...svgRequestQueue].some(({ key }) => key === request.key)) {
      svgRequestQueue.push(request);
    }
  },
};

export default imageRequests;

function ask(
  type: string,
  [cardId, width, height, scheme, key, styles]: ImageRequest | WidgetRequest,
  options?: SvgRequest['options'],
): void {
  const { operation, cardType, refusal, isWidget } = RENDERERS.get(type)!;
  const info = cardRegistry.lookUp(cardId, operation);
  if (!info) {
    return;
  }
  if (info.resolvedManifest?.['kaw.card'].type !== cardType) {
    bridgeLog.warning(`${refusal} for card Id ${cardId}`);
    nativeEvents.notifyErrorSVG(info, refusal, key, isWidget);
    return;
  }

  imageRequests.checkIfSVGRequested(info, {
    type,
    key,
    width,
    height,
    colorScheme: scheme === 'dark' ? 'dark' : 'light',
    options: { customStyles: isPlainObject(styles) ? styles : undefined, ...options },
  });
}

async function serve(info: CardInfo, request: SvgRequest): Promise<void> {
  const { type, key } = request;
  const renderer = RENDERERS.get(type) ?? { ...CHART_RENDERER, draw: refuse };
  const { isWidget } = renderer;
  let tell: () => void;

  info.svgRequested = { ...request, start: Date.now() };
  try {
    const svg = await draw(renderer, info, request);
    tell = () => {
      nativeEvents.notifyUpdatedSVG(info, svg, key, isWidget);
      renderer.followUp?.(info, request);
    };
  } catch (error) {
    const message = `${renderer.failure}: ${Utils.messageOf(error)}`;
    tell = () => {
      bridgeLog.warning(`${message} for ${renderer.nameOf(info)}`);
      nativeEvents.notifyErrorSVG(info, message, key, isWidget);
    };
  }

  // first, since the app may ask for the same key again as it gets the answer
  checkForQueuedSVGRequest(info);
  if (!info.isDestroyed) {
    tell();
  }
}

async function draw(renderer: Renderer, info: CardInfo, request: SvgRequest): Promise<string> {
  const { width, height } = request;
  if (![width, height].every((length) => length >= 1 && length <= MAX_LENGTH)) {
    throw new Error(`An image can't be ${width} by ${height} pixels`);
  }
  return renderer.draw(info, request);
}

function checkForQueuedSVGRequest(info: CardInfo): void {
  const next = info.svgRequestQueue.shift();

  info.svgRequested = null;
  if (next) {
    serve(info, next);
  }
}

async function refuse(_: CardInfo, { type }: SvgRequest): Promise<string> {
  throw new Error(`Unsupported SVG renderer type ${type}`);
}

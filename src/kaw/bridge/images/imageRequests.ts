/** The app's requests for images. A card serves one at a time, and each gets exactly one answer. */
import isPlainObject from '../../base/util/isPlainObject.ts';
import Utils from '../../ui/integration/util/Utils.ts';
import bridgeLog from '../bridgeLog.ts';
import type { CardInfo, SvgRequest } from '../CardInfo.ts';
import cardRegistry from '../cardRegistry.ts';
import nativeEvents from '../nativeEvents.ts';
import widgetImages from '../widgets/widgetImages.ts';
import processSVGRequest from './processSVGRequest.ts';

interface Renderer {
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
  draw: processSVGRequest,
  failure: 'Failed to render SVG',
  nameOf: ({ cardId }) => `card Id ${cardId}`,
  isWidget: false,
};

const WIDGET_RENDERER: Renderer = {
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
  generateSvg(
    cardId: string,
    width: number,
    height: number,
    scheme: string | null | undefined,
    key: string,
    styles?: Record<string, string> | null,
  ): void {
    const info = cardRegistry.lookUp(cardId, 'generateSvg');
    if (!info) {
      return;
    }
    if (info.resolvedManifest?.['kaw.card'].type !== 'Analytical') {
      refuseCard(info, 'SVG', key, false);
      return;
    }

    imageRequests.checkIfSVGRequested(info, {
      type: 'Viz',
      key,
      width,
      height,
      colorScheme: scheme === 'dark' ? 'dark' : 'light',
      options: { customStyles: isPlainObject(styles) ? styles : undefined },
    });
  },

  /** The same for the widget of a "Lumidra" card. Its summary follows as a "widgetSummary". */
  generateQEX(
    cardId: string,
    width: number,
    height: number,
    scheme: string | null | undefined,
    key: string,
    styles?: Record<string, string> | null,
    enableWidgetSummary?: boolean,
    remember?: boolean,
  ): void {
    const info = cardRegistry.lookUp(cardId, 'generateQEX');
    if (!info) {
      return;
    }
    if (info.resolvedManifest?.['kaw.card'].type !== 'Lumidra') {
      refuseCard(info, 'QEX', key, true);
      return;
    }

    imageRequests.checkIfSVGRequested(info, {
      type: 'QEX',
      key,
      width,
      height,
      colorScheme: scheme === 'dark' ? 'dark' : 'light',
      options: {
        customStyles: isPlainObject(styles) ? styles : undefined,
        enableWidgetSummary: enableWidgetSummary === true,
        remember: remember === true,
      },
    });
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

function refuseCard(info: CardInfo, kind: string, key: string, isWidget: boolean): void {
  const message = `Missing or invalid manifest for ${kind}`;
  bridgeLog.warning(`${message} for card Id ${info.cardId}`);
  nativeEvents.notifyErrorSVG(info, message, key, isWidget);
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
  if (![width, height].every((length) => length >= 1 && length < Infinity)) {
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

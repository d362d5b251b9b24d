/** The app's requests for images. A card serves one at a time, and each gets exactly one answer. */
import isPlainObject from '../../base/util/isPlainObject.ts';
import Utils from '../../ui/integration/util/Utils.ts';
import bridgeLog from '../bridgeLog.ts';
import type { CardInfo, SvgRequest } from '../CardInfo.ts';
import cardRegistry from '../cardRegistry.ts';
import nativeEvents from '../nativeEvents.ts';
import processSVGRequest from './processSVGRequest.ts';

interface Renderer {
  /** Answers the SVG text, or rejects with what the app is told. */
  draw(info: CardInfo, request: SvgRequest): Promise<string>;
  isWidget: boolean;
}

/** By the type of the request. */
const RENDERERS = new Map<string, Renderer>([
  ['Viz', { draw: processSVGRequest, isWidget: false }],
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
      bridgeLog.warning(`Missing or invalid manifest for SVG for card Id ${cardId}`);
      nativeEvents.notifyErrorSVG(info, 'Missing or invalid manifest for SVG', key, false);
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

async function serve(info: CardInfo, request: SvgRequest): Promise<void> {
  const { type, key } = request;
  const { draw, isWidget } = RENDERERS.get(type) ?? { draw: refuse, isWidget: false };
  let tell: () => void;

  info.svgRequested = { ...request, start: Date.now() };
  try {
    const svg = await draw(info, request);
    tell = () => nativeEvents.notifyUpdatedSVG(info, svg, key, isWidget);
  } catch (error) {
    const message = `Failed to render SVG: ${Utils.messageOf(error)}`;
    tell = () => {
      bridgeLog.warning(`${message} for card Id ${info.cardId}`);
      nativeEvents.notifyErrorSVG(info, message, key, isWidget);
    };
  }

  // first, since the app may ask for the same key again as it gets the answer
  checkForQueuedSVGRequest(info);
  if (!info.isDestroyed) {
    tell();
  }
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

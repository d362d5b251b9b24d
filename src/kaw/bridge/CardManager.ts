/** The runtime as the native app sees it: the operations that it may call, and the last step of the start. */
import sameServer from '../base/security/sameServer.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import pictures from '../ui/dom/pictures.ts';
import businessData from './businessData.ts';
import cardLifecycle from './cardLifecycle.ts';
import cardOperations from './cardOperations.ts';
import type { Operations } from './contract.ts';
import diagnostics from './diagnostics.ts';
import imageRequests from './images/imageRequests.ts';
import nativeStyles from './images/nativeStyles.ts';
import nativeEvents from './nativeEvents.ts';
import resourceUrls from './resourceUrls.ts';
import startFailure from './startFailure.ts';
import prepareQEX from './widgets/prepareQEX.ts';

/**
 * The app calls them without a receiver, and takes what they return for their result, so none reads
 * `this` or is asynchronous. On iOS each gets a callback id behind the arguments that the app gave.
 */
const operations = {
  ...cardLifecycle,
  ...cardOperations,
  generateSvg: imageRequests.generateSvg,
  generateQEX: imageRequests.generateQEX,
  prepareQEX,
  setLogLevel: diagnostics.setLogLevel,
  resolveUrl: resourceUrls.resolveUrl,
} satisfies Operations;

const CardManager = {
  ...operations,
  exports: Object.keys(operations),

  /** Binds the operations into the bridge, and tells the app that it may call. */
  start(): void {
    ResizeHandler.hasLayout = false;
    pictures.areSeen = false;
    sameServer.getRealUrl = resourceUrls.resolveUrl;
    diagnostics.nameRealUrls();
    nativeStyles.install();
    businessData.recordTimings();
    businessData.serveCardResources();
    startFailure.watch();

    for (const [name, operation] of Object.entries(operations)) {
      BridgedResource[name] = BridgedResource.wrapper(name, operation.bind(window));
    }
    nativeEvents.notifyBooted();
  },
};

export default CardManager;

/** Makes the widget of the analytics service ready for a tenant. */
import LumidraHelper, { type WidgetApi } from '../../ui/integration/util/LumidraHelper.ts';
import bridgeLog from '../bridgeLog.ts';
import diagnostics from '../diagnostics.ts';
import nativeEvents from '../nativeEvents.ts';
import setupQEXFilters from './setupQEXFilters.ts';

/** The destination is the https URL of the tenant. The answer is a "qexPrepareCompleted". */
function prepareQEX(destination?: string | null): void {
  // An empty destination ends here too, and is still answered, so the app gets its
  // "qexPrepareCompleted".
  if (!destination || typeof destination !== 'string') {
    fail('QEX Prepare: Error processing prepare QEX: no QEX Tenant Destination provided');
    return;
  }
  // The pattern takes in a slash at the end if there is one, so both "host" and "host/" become
  // "host/". Nobody awaits `prepare`, so this catch is what turns a failed script load or a throw
  // from the widget into an answer.
  prepare(destination.trim().replace(/\/?$/, '/')).catch((error) =>
    fail(`Failed: ${error}`, `QEX Prepare: failed: ${error}`),
  );
}

export default prepareQEX;

async function prepare(destination: string): Promise<void> {
  if (!LumidraHelper.getWidget()) {
    await LumidraHelper.loadScript(LumidraHelper.WIDGET_SCRIPT_SRC);
  }
  // Asked again, as a script that has loaded need not have brought the widget.
  const widget = LumidraHelper.getWidget();

  if (!widget) {
    fail('QEX Prepare: QEX widget was not available after script was loaded');
  } else if (setupQEXFilters(destination)) {
    // `debugLog` stands after the spread, so it wins over a value in the settings.
    widget.setup({ ...LumidraHelper._getSettings(), debugLog: 'true' });
    preload(widget, destination);
  } else {
    const message = `Unable to set up filters for QEX tenant destination ${destination}`;
    fail(message, `QEX Prepare: ${message}`);
  }
}

/**
 * The outcome arrives through the callbacks, and `prepare` doesn't wait for them. A failure
 * reported there doesn't reach the catch in `prepareQEX`, so both callbacks answer the app
 * themselves.
 */
function preload(widget: WidgetApi, proxy: string): void {
  widget.preload(
    { proxy },
    {
      renderComplete: {
        onSuccess() {
          bridgeLog.info('QEX Prepare: succeeded');
          diagnostics.dumpMOLTR('preload');
          nativeEvents.notifyQEXPrepareCompleted(true);
        },
        onFailure({ message, details }) {
          const reason = `${message}: ${details}`;
          bridgeLog.warning(`QEX Prepare: failed to preload QEX: ${reason}`);
          diagnostics.dumpMOLTR('preload');
          nativeEvents.notifyQEXPrepareCompleted(false, `Failed to preload QEX: ${reason}`);
        },
      },
    },
  );
}

/**
 * The app gets `message` and the log gets `warning`, which is the same text unless a caller gives
 * a second one.
 */
function fail(message: string, warning = message): void {
  bridgeLog.warning(warning);
  nativeEvents.notifyQEXPrepareCompleted(false, message);
}

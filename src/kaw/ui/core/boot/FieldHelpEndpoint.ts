import Log from '../../../base/Log.ts';

/**
 * Answers the in-app help product, which asks by window messages for the fields on the screen. Only
 * messages of the page's own origin count.
 */

interface HelpMessage {
  service?: string;
}

interface FieldHelp {
  activate(update: (hotspots: unknown[]) => void): void;
  deactivate(): void;
}

const SERVICE = 'kaw.tavelin.services';

let fieldHelp: Promise<FieldHelp> | undefined;

const services: Record<string, () => Promise<void>> = {
  [`${SERVICE}.StartTavelin`]: async () => (await loadFieldHelp()).activate(sendHotspots),
  [`${SERVICE}.StopTavelin`]: async () => (await loadFieldHelp()).deactivate(),
};

const FieldHelpEndpoint = {
  /** The endpoint listens as soon as its module is loaded; there is nothing to wait for. */
  async run(): Promise<void> {},
};

window.addEventListener('message', ({ origin, data }: MessageEvent) => {
  // pages without an origin of their own all call it "null"
  if (origin === window.location.origin && origin !== 'null') {
    const { service } = readMessage(data);
    if (service && Object.hasOwn(services, service)) {
      services[service]().catch((error) =>
        Log.error(
          `${service} could not be carried out`,
          error,
          'kaw.ui.core.boot.FieldHelpEndpoint',
        ),
      );
    }
  }
});

function readMessage(data: unknown): HelpMessage {
  try {
    return (typeof data === 'string' ? JSON.parse(data) : data) ?? {};
  } catch {
    return {};
  }
}

function loadFieldHelp(): Promise<FieldHelp> {
  fieldHelp ??= new Promise((resolve, reject) => {
    kaw.ui.require(
      ['kaw/ui/core/fieldhelp/FieldHelp'],
      (module: { getInstance(): FieldHelp }) => resolve(module.getInstance()),
      (error) => {
        // the next message tries again
        fieldHelp = undefined;
        reject(error);
      },
    );
  });
  return fieldHelp;
}

function sendHotspots(hotspots: unknown[]): void {
  const message = { service: `${SERVICE}.UpdateHotspots`, type: 'request', body: { hotspots } };
  window.postMessage(JSON.stringify(message), window.location.origin);
}

export default FieldHelpEndpoint;

/**
 * Opens support tools by keys, for developers: Ctrl, Shift, the left Alt key and P show what the
 * module loader knows, with S the support tool of the application opens. The tools are modules that
 * the page may bring along.
 */
import Log from '../../../base/Log.ts';
import Keys from '../../events/KeyCodeTable.ts';

interface TechnicalInfo {
  open(provider: () => { modules: object; prefixes: object }): void;
}

interface Support {
  getStub(): { getType(): string; openSupportTool(): void };
  StubType: { APPLICATION: string };
}

let isInstalled = false;
let isLeftAlt = false;

const Hotkeys = {
  init(): void {
    if (!isInstalled) {
      isInstalled = true;
      document.addEventListener('keydown', onKeyDown);
    }
  },
};

function onKeyDown(event: KeyboardEvent): void {
  try {
    handleKey(event);
  } catch {
    // the keys of a tool must not get in the way of the page
  }
}

function handleKey(event: KeyboardEvent): void {
  if (event.keyCode === Keys.ALT) {
    // a platform that doesn't tell the two Alt keys apart gives no location
    isLeftAlt = typeof event.location !== 'number' || event.location === 1;
    return;
  }
  const open = tools[event.keyCode];
  if (open && event.shiftKey && event.altKey && event.ctrlKey && isLeftAlt) {
    event.preventDefault();
    // a key that is held down sends more events
    if (!event.repeat) {
      open();
    }
  }
}

const tools: Record<number, (() => void) | undefined> = {
  [Keys.P]: () =>
    load<TechnicalInfo>('kaw/ui/core/support/techinfo/TechnicalInfo', (info) => {
      const { _: loader } = kaw.ui.loader;
      info.open(() => ({ modules: loader.getAllModules(), prefixes: loader.getUrlPrefixes() }));
    }),

  [Keys.S]: () =>
    load<Support>('kaw/ui/core/support/Support', (support) => {
      const stub = support.getStub();
      if (stub.getType() === support.StubType.APPLICATION) {
        stub.openSupportTool();
      }
    }),
};

function load<Tool>(name: string, use: (tool: Tool) => void): void {
  kaw.ui.require([name], use, (error: unknown) =>
    Log.error(`Could not load module '${name}':`, error),
  );
}

export default Hotkeys;

/**
 * The last step of the start, run once after the runtime: boots the framework, loads the library of
 * cards, and tells the native app that it may call.
 */

kaw.ui.requireSync('kaw/ui/core/Core').boot();

kaw.ui
  .requireSync('kaw/ui/integration/library-bootstrap')()
  .catch((error) => console.error(`The library of cards could not be loaded: ${error}`));

kaw.ui.requireSync('kaw/bridge/CardManager').start();

/**
 * The last step of the start, run once after the runtime: boots the framework and tells the
 * native app that it may call.
 */

kaw.ui.requireSync('kaw/ui/core/Core').boot();

// Exported operations are bound here, before the native app learns that they exist.

Integration.sendEvent('zt5Booted', null);

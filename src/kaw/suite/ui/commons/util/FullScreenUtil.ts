/** Lets a control fill the screen, by a layer over the page or by the browser's own means. */
import { ManagedObjectWatcher } from '../../../../ui/base/ManagedObjectWatcher.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { FullScreenLayer } from './FullScreenLayer.ts';

/** A control that the browser can show in full screen. */
export interface FullScreenControl extends Control {
  getFullScreen(): boolean;
  /** Changes the state, and asks here for what follows from it. */
  _toggleFullScreen(): void;
}

const layers = new Map<Control, FullScreenLayer>();
const followers = new Map<Control, () => void>();

const watcher = new ManagedObjectWatcher(({ object }) => {
  FullScreenUtil.cleanUpFullScreen(object as Control);
  stopFollowing(object as Control);
});

const FullScreenUtil = {
  /**
   * Shows the control over the page and below the popups that open later, or puts it back. Where the
   * user leaves with Escape, `toggle` is called on the control, which then comes back here. The button
   * keeps the focus.
   */
  toggleFullScreen(
    control: Control,
    isOn: boolean,
    button: Control | null,
    toggle: () => void,
  ): void {
    if (!isOn) {
      FullScreenUtil.cleanUpFullScreen(control);
    } else if (!layers.has(control)) {
      layers.set(control, new FullScreenLayer(control, () => toggle.call(control)));
      watcher.observe(control, { destroy: true });
    }
    button?.focus();
  },

  /** Puts the control back if it lies over the page. */
  cleanUpFullScreen(control: Control): void {
    layers.get(control)?.close();
    layers.delete(control);
  },

  /**
   * The whole page fills the screen, with the control over it: popups show beside controls, and would stay unseen
   * otherwise. Where the browser refuses, as on iPhones, the control fills just the page.
   */
  toggleFullScreenBrowserAPI(control: FullScreenControl, isOn: boolean): void {
    FullScreenUtil.toggleFullScreen(control, isOn, null, control._toggleFullScreen);
    if (isOn) {
      document.documentElement.requestFullscreen?.().catch(() => {});
    } else if (document.fullscreenElement) {
      document.exitFullscreen().catch(() => {});
    }
  },

  /** Toggles the control when the browser leaves full screen by itself. Further calls change nothing. */
  attachFullScreenChangeEvent(control: FullScreenControl): void {
    if (!followers.has(control)) {
      const follow = () => followBrowser(control);
      followers.set(control, follow);
      document.addEventListener('fullscreenchange', follow);
      watcher.observe(control, { destroy: true });
    }
  },
};

function followBrowser(control: FullScreenControl): void {
  const isOn = !!document.fullscreenElement && layers.has(control);
  if (!control.bIsDestroyed && control.getFullScreen() !== isOn) {
    control._toggleFullScreen();
  }
}

function stopFollowing(control: Control): void {
  const follow = followers.get(control);
  if (follow) {
    document.removeEventListener('fullscreenchange', follow);
    followers.delete(control);
  }
}

export default FullScreenUtil;
